import VolumeDownIcon from '@mui/icons-material/VolumeDownOutlined'
import VolumeOffIcon from '@mui/icons-material/VolumeOffOutlined'
import VolumeUpIcon from '@mui/icons-material/VolumeUpOutlined'
import IconButton from '@mui/material/IconButton'
import Slider from '@mui/material/Slider'
import Tooltip from '@mui/material/Tooltip'
import { roundHalfAway } from '@/core/numbers'
import { defaultSoundSettings, isMuted, soundSettingsProvider } from '@/core/sounds'
import { IconTile, tintOf } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import styles from './sounds.module.css'

export function MasterVolumeCard() {
  const settings = useWatch(soundSettingsProvider)
  const sounds = useNotifier(soundSettingsProvider)
  const { masterVolume } = settings
  const muted = isMuted(settings)
  const VolumeIcon = muted ? VolumeOffIcon : masterVolume < 0.5 ? VolumeDownIcon : VolumeUpIcon
  return (
    <section className={styles.card} aria-label="Master Volume">
      <div className={styles.heading}>
        <IconTile>
          <VolumeIcon />
        </IconTile>
        <div>
          <h2>Master Volume</h2>
          <p>Kekerasan seluruh suara absensi</p>
        </div>
        <button
          type="button"
          className={styles.percentage}
          style={tintOf(muted ? '#C62828' : '#1B7F45')}
          aria-pressed={muted}
          onClick={() => sounds.setMasterVolume(muted ? defaultSoundSettings.masterVolume : 0)}
        >
          {muted ? 'Bisu (Mute)' : `${roundHalfAway(masterVolume * 100)}%`}
        </button>
      </div>
      <div className={styles.volume}>
        <Tooltip title="Matikan Suara (Mute)">
          <IconButton onClick={() => sounds.setMasterVolume(0)}>
            <VolumeOffIcon />
          </IconButton>
        </Tooltip>
        <Slider
          aria-label="Volume"
          min={0}
          max={1}
          step={0.01}
          value={masterVolume}
          getAriaValueText={value => `${roundHalfAway(value * 100)}%`}
          onChange={(_event, value) => sounds.setMasterVolume(Number(value))}
          onChangeCommitted={(_event, value) => {
            if (Number(value) > 0.01) sounds.previewSound('success', settings.successKey)
          }}
        />
        <Tooltip title="Volume Penuh (100%)">
          <IconButton onClick={() => sounds.setMasterVolume(1)}>
            <VolumeUpIcon />
          </IconButton>
        </Tooltip>
      </div>
    </section>
  )
}
