import GraphicEqIcon from '@mui/icons-material/GraphicEq'
import VolumeUpIcon from '@mui/icons-material/VolumeUpOutlined'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useEffect, useState } from 'react'
import { soundOptionsFor, soundSettingsProvider } from '@/core/sounds'
import { type Close, SheetTitle } from '@/ui/overlays'
import { useNotifier, useWatch } from '@/ui/state'
import { choiceOf } from './choice'
import type { KindLook } from './looks'
import styles from './sounds.module.css'

const MARK_MS = 650

export function SoundPicker({ look: { kind, pickerTitle }, close }: { look: KindLook; close: Close<never> }) {
  const { key } = choiceOf(useWatch(soundSettingsProvider), kind)
  const sounds = useNotifier(soundSettingsProvider)
  /** A new object each time, so that a second tap marks the tone anew. */
  const [playing, setPlaying] = useState<{ id: string } | null>(null)
  useEffect(() => {
    if (!playing) return
    const timer = setTimeout(() => setPlaying(null), MARK_MS)
    return () => clearTimeout(timer)
  }, [playing])

  const choose = (id: string) => {
    void sounds.setSoundKey(kind, id)
    close()
  }
  const previewToneFromPicker = (id: string) => {
    setPlaying({ id })
    sounds.previewSound(kind, id)
  }
  return (
    <>
      <SheetTitle title={pickerTitle} onClose={() => close()} />
      <div className={styles.picker}>
        <p>Pilih nada audio yang Anda inginkan. Tekan icon speaker untuk mendengarkan nada.</p>
        <ul>
          {soundOptionsFor(kind).map(({ id, title, description }) => (
            <li key={id}>
              <button type="button" aria-pressed={id === key} onClick={() => choose(id)}>
                <i aria-hidden />
                <span className={styles.words}>
                  <b>{title}</b>
                  <small>{description}</small>
                </span>
              </button>
              <Tooltip title="Dengarkan nada">
                <IconButton
                  aria-label={`Dengarkan nada ${title}`}
                  data-playing={id === playing?.id}
                  onClick={() => previewToneFromPicker(id)}
                >
                  {id === playing?.id ? <GraphicEqIcon /> : <VolumeUpIcon />}
                </IconButton>
              </Tooltip>
            </li>
          ))}
        </ul>
      </div>
    </>
  )
}
