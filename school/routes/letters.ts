/*
 * Tells whoever holds a code whether a letter for going home still counts. The code is looked up
 * among the home leaves, then the student is found; a leave with a return time answers 410 instead
 * of the letter's contents.
 */
import { Hono } from 'hono'
import type { FileRow } from '../data/files'
import { Refusal } from '../fields'
import { notFound, type Routes, type SchoolEnv } from '../http'
import { photoPath } from '../wire'

/** Each leave to go home has a letter, known by the permit's id and by its number. */
export const letters: Routes = ({ files, studentById }) => {
  // The number comes from the row's place in the list: the first row, with an exit in 2025, is
  // 001/SIP/2025. Inserting or reordering rows would therefore renumber letters.
  const numberOf = (row: FileRow) =>
    `${String(files.izinPulang.indexOf(row) + 1).padStart(3, '0')}/SIP/${String(row.exit_time).slice(0, 4)}`
  return new Hono<SchoolEnv>().get('/surat/verify/:code', c => {
    // Phones offer capital letters to whoever types a code.
    const code = c.req.param('code').toUpperCase()
    // Ids are raised to capitals like the code; the number has no small letters.
    const row = files.izinPulang.find(each => [each.id.toUpperCase(), numberOf(each)].includes(code))
    const student = row && studentById(row.siswa_id)
    if (!row || !student) throw notFound('Surat')
    if (row.actual_return_time)
      throw new Refusal(410, `Surat ini sudah tidak berlaku: ${student.name} telah kembali ke pesantren.`)
    return c.json({
      verified: true,
      letterNumber: numberOf(row),
      institution: 'Pondok Pesantren Selvagra',
      signeeName: 'Hasan Basri',
      signeeRole: 'Pengurus Asrama',
      recipient: student.name,
      student: {
        name: student.name,
        nis: student.nis,
        kelas: student.className,
        kamar: student.room,
        asrama: student.dormitory,
        foto: photoPath(student),
      },
      permit: {
        reason: row.reason,
        exitTime: row.exit_time,
        estimatedReturnTime: row.estimated_return_time,
        penjemputNama: student.parent,
        penjemputHubungan: 'Ayah',
        penjemputPhone: '081234500000',
      },
    })
  })
}
