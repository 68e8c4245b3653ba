/*
 * Keeps the list of school activities and the start times of prayers. Staff with the right
 * permission create, replace and delete activities in the list shared with the rest of the school.
 * Attendance staff mark a prayer as begun or cancel that mark for each group, and every such
 * answer is built by the same function that serves the plain read. Start times live in memory.
 */
import { Hono } from 'hono'
import { type Activity, groupOf, weekDays } from '../data/activities'
import { type Fields, Refusal, textOf } from '../fields'
import { allow, fieldsOf, notFound, permit, type Routes, type SchoolEnv } from '../http'
import { attendanceStaff } from '../staff'
import { dayName, wibClock, wibDate } from '../time'

/**
 * Hours need two digits because times are compared as text: "09:30" sorts before "10:00", whereas
 * "9:30" would sort after it and is refused.
 */
const clock = /^([01]\d|2[0-3]):[0-5]\d$/

/**
 * Serves both creation and update, so an update must send the whole activity, not only the changed
 * fields. All faults are gathered before the refusal. Since the start must sort before the end, an
 * activity from 22:00 to 01:00 is refused.
 */
function activityFrom(body: Fields): Omit<Activity, 'id'> {
  const { batasTerlambat, peserta, isShalat, bebasHaid } = body
  const namaKegiatan = textOf(body.namaKegiatan).trim()
  const [jamMulai, jamSelesai] = [textOf(body.jamMulai), textOf(body.jamSelesai)]
  const hariAktif = Array.isArray(body.hariAktif) ? body.hariAktif.map(String) : []
  const faults = [
    !namaKegiatan && 'namaKegiatan wajib diisi.',
    !(clock.test(jamMulai) && clock.test(jamSelesai) && jamMulai < jamSelesai) &&
      'jamSelesai harus lebih besar dari jamMulai.',
    !(Number.isInteger(batasTerlambat) && Number(batasTerlambat) >= 0) && 'batasTerlambat minimal 0.',
    !(hariAktif.length > 0 && hariAktif.every(day => weekDays.includes(day))) && 'hariAktif tidak sah.',
    !['SEMUA', 'PUTRA', 'PUTRI'].includes(String(peserta)) && 'peserta tidak sah.',
  ].filter(fault => fault !== false)
  if (faults.length > 0) throw new Refusal(422, faults)
  return {
    namaKegiatan,
    kategori: textOf(body.kategori),
    jamMulai,
    jamSelesai,
    batasTerlambat: Number(batasTerlambat),
    hariAktif,
    peserta: peserta as Activity['peserta'],
    isShalat: isShalat === true,
    bebasHaid: bebasHaid === true,
  }
}

export const activities: Routes = ({ activities: all, attendance, now }) => {
  /** When the prayer began, by day, activity and group. */
  const starts = new Map<string, string>()

  const find = (id: string) => {
    const activity = all.find(candidate => candidate.id === id)
    if (!activity) throw notFound('Kegiatan')
    return activity
  }
  // The WIB date in the key makes yesterday's start invisible today without any reset at midnight.
  const startKey = (activity: Activity, group: string) => `${wibDate(now())}|${activity.id}|${group}`

  // A session counts as closed on a day outside hariAktif or once the current minute is past
  // jamSelesai. With an end of 12:30 the whole minute 12:30 is still open and 12:31 is closed. An
  // activity for SEMUA yields two groups, each with its own start time.
  const prayerOf = (activity: Activity) => ({
    success: true,
    data: {
      sesiDitutup:
        !activity.hariAktif.includes(dayName(wibDate(now()))) ||
        wibClock(now()).slice(0, 5) > activity.jamSelesai,
      golongan: (activity.peserta === 'SEMUA' ? ['PUTRA', 'PUTRI'] : [activity.peserta]).map(gender => ({
        gender,
        waktu: starts.get(startKey(activity, gender)) ?? null,
      })),
    },
  })

  return new Hono<SchoolEnv>()
    .get('/absensi/kegiatan', c => c.json({ success: true, data: all }))

    .post('/absensi/kegiatan', permit('create:absensi_kegiatan'), async c => {
      const activity = { id: `kegiatan-${crypto.randomUUID()}`, ...activityFrom(await fieldsOf(c)) }
      all.push(activity)
      return c.json({ success: true, data: activity }, 201)
    })

    .put('/absensi/kegiatan/:id', permit('update:absensi_kegiatan'), async c => {
      // Changes the object in place, so the shared list shows the update at once; the id survives
      // because activityFrom returns none.
      const activity = Object.assign(find(c.req.param('id')), activityFrom(await fieldsOf(c)))
      return c.json({ success: true, data: activity })
    })

    .delete('/absensi/kegiatan/:id', permit('delete:absensi_kegiatan'), c => {
      // An unknown id must throw in find, since indexOf would otherwise give -1 and splice would
      // remove the last activity.
      all.splice(all.indexOf(find(c.req.param('id'))), 1)
      return c.body(null, 204)
    })

    .get('/absensi/shalat/:id', allow(...attendanceStaff), c => c.json(prayerOf(find(c.req.param('id')))))

    .post('/absensi/shalat/:action{mulai|batal}', allow(...attendanceStaff), async c => {
      const { kegiatanId, golongan, password } = await fieldsOf(c)
      const activity = find(textOf(kegiatanId))
      const { sesiDitutup, golongan: groups } = prayerOf(activity).data
      // Not 401: the session is fine, and the app would only renew its token.
      if (password !== c.get('session').account.password) throw new Refusal(403, 'Password salah.')
      if (!activity.isShalat || !groups.some(({ gender }) => gender === golongan))
        throw new Refusal(422, ['golongan tidak sah untuk kegiatan ini.'])
      if (sesiDitutup) throw new Refusal(409, 'Sesi shalat sudah ditutup.')

      const key = startKey(activity, textOf(golongan))
      if (c.req.param('action') === 'mulai') {
        // A second start on the same day keeps the first time.
        if (!starts.has(key)) starts.set(key, wibClock(now()))
      } else {
        starts.delete(key)
        // The filter limits the change to this activity, today's WIB date and the chosen group, so
        // rows of the other group and of earlier days stay out of it.
        attendance.forgiveLate(
          row =>
            row.activityId === activity.id &&
            wibDate(row.time) === wibDate(now()) &&
            groupOf(row.student) === golongan,
          now(),
        )
      }
      // Built again after the change, so the answer carries the new start time, or null after a
      // cancellation.
      return c.json(prayerOf(activity))
    })
}
