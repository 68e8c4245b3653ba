import OutgoingIcon from '@mui/icons-material/NorthEast'
import IncomingIcon from '@mui/icons-material/SouthWest'
import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { formatDateTimeWib } from '@/core/time'
import { buildDetailRow } from '@/ui/details'
import { ListCard } from '@/ui/lists'
import { overlaysProvider } from '@/ui/overlays'
import { IconTile } from '@/ui/pieces'
import { useNotifier } from '@/ui/state'
import { Amount } from '../Amount'
import { DetailSheet } from '../DetailSheet'
import { isMutasiMasuk, type MutasiTabunganModel } from './mutasi'

export const mutationColours = { masuk: '#059669', keluar: '#DC2626' }

const directions = {
  masuk: { icon: <IncomingIcon />, sign: '+', name: 'Dana Masuk', description: 'Setoran Tabungan' },
  keluar: { icon: <OutgoingIcon />, sign: '-', name: 'Dana Keluar', description: 'Penarikan Tabungan' },
}

export function MutationCard({ mutation }: { mutation: MutasiTabunganModel }) {
  const overlays = useNotifier(overlaysProvider)
  const { credit, debit, balanceAfter, description, transactionTime, transactionNumber } = mutation
  const way = isMutasiMasuk(mutation) ? 'masuk' : 'keluar'
  const { icon, sign, name, description: usual } = directions[way]
  const amount = `${sign} ${formatRupiah(way === 'masuk' ? credit : debit)}`

  const open = () =>
    void overlays.sheet(
      close => (
        <DetailSheet
          title="Detail Transaksi"
          actions={
            <Button variant="contained" onClick={() => close()}>
              Tutup
            </Button>
          }
        >
          {buildDetailRow('No. Transaksi', transactionNumber ?? '-')}
          {buildDetailRow('Waktu', formatDateTimeWib(transactionTime))}
          {buildDetailRow('Jenis', name)}
          {buildDetailRow('Nominal', amount, { bold: true })}
          {buildDetailRow('Saldo Akhir', formatRupiah(balanceAfter))}
          {buildDetailRow('Keterangan', description ?? '-')}
        </DetailSheet>
      ),
      { label: 'Detail Transaksi', width: 560 },
    )

  return (
    <ListCard
      lead={
        <IconTile size={36} color={mutationColours[way]}>
          {icon}
        </IconTile>
      }
      title={description ?? usual}
      text={formatDateTimeWib(transactionTime)}
      trailing={
        <Amount text={amount} color={mutationColours[way]} note={`Saldo: ${formatRupiah(balanceAfter)}`} />
      }
      onOpen={open}
    />
  )
}
