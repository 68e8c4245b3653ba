import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import VolumeUpIcon from '@mui/icons-material/VolumeUpOutlined'
import Button from '@mui/material/Button'
import { resolveSoundOption, soundSettingsProvider } from '@/core/sounds'
import { overlaysProvider } from '@/ui/overlays'
import { SwitchRow, tintOf } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import { choiceOf } from './choice'
import type { KindLook } from './looks'
import { SoundPicker } from './SoundPicker'
import styles from './sounds.module.css'

export function SoundKindCard({ look }: { look: KindLook }) {
  const { kind, title, description, icon, accent } = look
  const settings = useWatch(soundSettingsProvider)
  const sounds = useNotifier(soundSettingsProvider)
  const overlays = useNotifier(overlaysProvider)
  const { isEnabled, key } = choiceOf(settings, kind)
  const tone = resolveSoundOption(kind, key)
  const showSoundPicker = () =>
    void overlays.sheet(close => <SoundPicker look={look} close={close} />, { label: look.pickerTitle })
  return (
    <section className={styles.card} style={tintOf(accent)} data-enabled={isEnabled} aria-label={title}>
      <SwitchRow
        icon={icon}
        title={title}
        text={description}
        checked={isEnabled}
        onChange={enabled => sounds.setSoundEnabled(kind, enabled)}
      />
      <div className={styles.tone}>
        <button type="button" disabled={!isEnabled} onClick={showSoundPicker}>
          <span className={styles.words}>
            <b>{tone.title}</b>
            <small>{tone.description}</small>
          </span>
          <ArrowDropDownIcon />
        </button>
        <Button
          variant="outlined"
          size="small"
          startIcon={<VolumeUpIcon />}
          disabled={!isEnabled}
          onClick={() => sounds.previewSound(kind, key)}
        >
          Tes
        </Button>
      </div>
    </section>
  )
}
