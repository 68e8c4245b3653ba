import { Hono } from 'hono'
import type { Student } from '../data/students'
import { Refusal, textOf } from '../fields'
import { allow, fieldsOf, notFound, type Routes, type SchoolEnv } from '../http'
import { shiftDate, wibDate } from '../time'
import { photoPath, statusOf } from '../wire'

interface Withdrawal {
  id: string
  student: Student
  status: string
  date: string
  /** The student gets it back when the withdrawal is cancelled. */
  room: string
}

const pageSize = 10
/** The states of the newest withdrawals. */
const stages = ['DICETAK', 'TERBIT', 'TERBIT']
const filters: Record<string, string> = { terbit: 'TERBIT', dibatalkan: 'DIBATALKAN', lama: 'DATA_LAMA' }

/** Who leaves the boarding school for good, and the letters of those who have left. */
export const withdrawals: Routes = ({ students, formerStudents, studentById, files, now }) => {
  const today = () => wibDate(now())
  const past = [...formerStudents.filter(hasWithdrawn), ...students.slice(20, 25)]
  /** The newest first. */
  const all: Withdrawal[] = past.map((student, index) => ({
    id: `boyong-${past.length - index}`,
    student,
    status: hasWithdrawn(student) ? (stages[index] ?? 'DATA_LAMA') : 'DIBATALKAN',
    date: shiftDate(today(), -10 * index),
    room: student.room,
  }))
  for (const { student } of all) if (hasWithdrawn(student)) student.room = ''

  /** The student leaves the register and the room at once, before any letter is issued. */
  const withdraw = (student: Student) => {
    const { room } = student
    all.unshift({ id: `boyong-${all.length + 1}`, student, status: 'DIAJUKAN', date: today(), room })
    students.splice(students.indexOf(student), 1)
    formerStudents.push(student)
    Object.assign(student, { status: 'boyong', room: '', changedAt: now() })
  }
  const takeBack = (withdrawal: Withdrawal) => {
    const { student, room } = withdrawal
    withdrawal.status = 'DIBATALKAN'
    formerStudents.splice(formerStudents.indexOf(student), 1)
    students.push(student)
    Object.assign(student, { status: 'aktif', room, changedAt: now() })
  }
  const matches = (student: Student, text: string) =>
    `${student.name} ${student.nis}`.toLowerCase().includes(text.trim().toLowerCase())
  const rowOf = ({ id, student, status, date }: Withdrawal) => ({
    id,
    siswaId: student.id,
    nama: student.name,
    nis: student.nis,
    status,
    tanggal: date,
    tanggalPengajuan: date,
  })

  return new Hono<SchoolEnv>()
    .use('/boyong/*', allow())
    .use('/boyong', allow())
    .get('/surat/settings', c =>
      c.json({ boyongReasons: ['Lulus', 'Pindah sekolah', 'Permintaan orang tua', 'Alasan kesehatan'] }),
    )
    .get('/boyong', c =>
      c.json(all.filter(({ status }) => !Object.values(filters).includes(status)).map(rowOf)),
    )
    .get('/boyong/kandidat', c => {
      const found = students.filter(student => matches(student, c.req.query('q') ?? ''))
      return c.json(
        found.slice(0, 20).map(({ id, name, nis, room }) => ({ id, nama: name, nis, kamar: room })),
      )
    })
    .get('/boyong/santri/:id', c => {
      const student = studentById(c.req.param('id'))
      if (!student) throw notFound('Santri')
      const bills = files.tagihan.filter(
        row => row.siswa_id === student.id && Number(row.remaining_amount) > 0,
      )
      return c.json({
        nama: student.name,
        nis: student.nis,
        status: statusOf(student),
        kamar: student.room || null,
        kelas: student.className,
        alamat: student.address,
        foto: photoPath(student),
        namaAyah: student.parent,
        namaIbu: null,
        wali: [{ hubungan: 'Ayah', nama: student.parent, telepon: '081234500000' }],
        tagihan: bills.map(row => ({ nama: row.category_name, sisa: row.remaining_amount })),
        totalTagihan: bills.reduce((sum, row) => sum + Number(row.remaining_amount), 0),
        lembaga: [student.institution],
      })
    })
    .get('/boyong/riwayat', c => {
      const page = Number(c.req.query('halaman') ?? 1)
      const wanted = filters[c.req.query('saring') ?? '']
      const found = all.filter(
        ({ status, student }) =>
          (wanted ? status === wanted : Object.values(filters).includes(status)) &&
          matches(student, c.req.query('q') ?? ''),
      )
      return c.json({
        data: found.slice((page - 1) * pageSize, page * pageSize).map(rowOf),
        adaLagi: found.length > page * pageSize,
      })
    })
    .post('/boyong', async c => {
      // The permission "*" does not include this one.
      if (!c.get('session').permissions.includes('create:boyong'))
        throw new Refusal(403, 'Anda tidak memiliki izin untuk tindakan ini.')
      const { siswaId, alasan } = await fieldsOf(c)
      const student = studentById(textOf(siswaId))
      if (!student) throw notFound('Santri')
      if (!textOf(alasan).trim()) throw new Refusal(422, 'Alasan wajib diisi.')
      if (!students.includes(student)) throw new Refusal(409, 'Santri ini sudah diajukan boyong.')
      withdraw(student)
      return c.json({ success: true }, 201)
    })
    .post('/boyong/:id/batalkan', c => {
      const withdrawal = all.find(({ id }) => id === c.req.param('id'))
      if (!withdrawal) throw notFound('Pengajuan')
      if (withdrawal.status !== 'DIBATALKAN') takeBack(withdrawal)
      return c.body(null, 204)
    })
}

const hasWithdrawn = ({ status }: Student) => status === 'boyong'
