import ExitIcon from '@mui/icons-material/ExitToApp'
import ClockIcon from '@mui/icons-material/Schedule'
import SpeakerIcon from '@mui/icons-material/VolumeUpOutlined'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useEffect } from 'react'
import { formatWib, readInstant } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { focusPage } from '@/ui/pages'
import { ColorTag } from '@/ui/pieces'
import { KtpTag } from '../KtpTag'
import type { VisitorLogModel } from '../records'
import type { KunjunganWaliNotifier } from '../visit-desk'
import styles from './history.module.css'

interface VisitHistoryRowProps {
  log: VisitorLogModel
  /** It is being called again, or ended. */
  isBusy: boolean
  desk: KunjunganWaliNotifier
}

export function VisitHistoryRow({ log, isBusy, desk }: VisitHistoryRowProps) {
  const { namaWali, namaSantri, nisSantri, namaKamar, jenisRfid, visitTime, exitTime } = log
  const isActive = exitTime === null
  const time = readInstant(visitTime)
  const nis = nisSantri ? ` (${nisSantri})` : ''
  // Meanwhile the buttons are off, and one disappears when the visit ends: the focus would be lost with them.
  useEffect(() => (isBusy ? focusPage : undefined), [isBusy])
  return (
    <ListCard
      title={namaWali}
      text={`Santri: ${namaSantri ?? '-'}${nis} · Kamar ${namaKamar ?? '-'}`}
      trailing={<KtpTag jenisRfid={jenisRfid} />}
      isOutlined={isActive}
    >
      <span className={styles.time}>
        <ClockIcon />
        {time ? formatWib(time, 'dd MMM yyyy, HH:mm') : '-'}
      </span>
      <ColorTag label={isActive ? 'Berkunjung' : 'Selesai'} color={isActive ? '#1B7A43' : '#5F6B66'} />
      <span className={styles.actions}>
        <Tooltip title="Panggil Ulang">
          <span>
            <IconButton
              color="primary"
              aria-label="Panggil Ulang"
              disabled={isBusy}
              onClick={() => void desk.recallFromHistory(log)}
            >
              <SpeakerIcon />
            </IconButton>
          </span>
        </Tooltip>
        {isActive && (
          <Tooltip title="Selesai Kunjungan">
            <span>
              <IconButton
                color="error"
                aria-label="Selesai Kunjungan"
                disabled={isBusy}
                onClick={() => void desk.checkoutVisitorLog(log.id)}
              >
                <ExitIcon />
              </IconButton>
            </span>
          </Tooltip>
        )}
      </span>
    </ListCard>
  )
}
