import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import type { Container } from '@/core/state'
import { confirm } from '@/ui/overlays'
import type { ExcuseList, ExcuseRecord } from './excuse-list'
import type { ExcuseKind } from './kind'

export const studentOf = ({ name }: Pick<ExcuseRecord, 'name'>) => name || 'Santri'

export async function finishExcuse<F>(
  container: Container,
  list: ExcuseList,
  { title, accent, finish }: ExcuseKind<F>,
  record: ExcuseRecord,
): Promise<void> {
  const isConfirmed = await confirm(container, {
    icon: <CheckIcon />,
    title: finish.title,
    text: `Apakah santri ${studentOf(record)} ${finish.state}? Status akan diperbarui menjadi SELESAI hari ini.`,
    cancel: 'Batal',
    confirm: finish.confirm,
    accent,
  })
  if (!isConfirmed) return
  await list.change(
    record,
    { selesaiDini: true },
    { done: `Status ${title.toLowerCase()} berhasil diselesaikan.`, failed: 'Gagal memperbarui status' },
  )
}

export async function extendExcuse<F>(
  container: Container,
  list: ExcuseList,
  { title, chooseExtension }: ExcuseKind<F>,
  record: ExcuseRecord,
): Promise<void> {
  const extension = await chooseExtension(container, record)
  if (!extension) return
  await list.change(record, extension, {
    done: `Durasi ${title.toLowerCase()} berhasil diperpanjang.`,
    failed: 'Gagal memperpanjang durasi',
  })
}
