/*
 * Hands out stored face embeddings page by page and recognises students in a photo by the badges
 * found in it. The single and the multiple check share one function and differ only in how many
 * results they return.
 */
import { Hono } from 'hono'
import { readBadges } from '../badges'
import { type Fields, Refusal, textOf } from '../fields'
import { allow, fieldsOf, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import { attendanceStaff } from '../staff'

export const faces: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/absensi/face-embeddings', allow(...attendanceStaff), c => {
      const { page = '1', limit = '100', since } = c.req.query()
      // since includes an enrolment made at that very moment. The totals below count this filtered
      // list, not the whole school.
      const enrolled = school.students.filter(
        ({ face }) => face && (!since || new Date(face.faceEnrolledAt) >= new Date(since)),
      )
      // Pages count from 1: page 3 with a limit of 100 covers positions 200 to 299, and 250
      // enrolled students make 3 pages.
      const start = (Number(page) - 1) * Number(limit)
      return c.json({
        success: true,
        data: enrolled.slice(start, start + Number(limit)).map(({ id, face }) => ({
          id,
          ...face,
          sampleCount: face?.faceSampleCount,
        })),
        total: enrolled.length,
        totalPages: Math.ceil(enrolled.length / Number(limit)),
      })
    })

    .post('/absensi/face-verify', allow(...attendanceStaff), async c => {
      // Takes the first badge only. There is always one, because recogniseIn throws rather than
      // return an empty list.
      const [result] = await recogniseIn(school, await fieldsOf(c))
      return c.json({ success: true, ...result })
    })

    .post('/absensi/face-verify-multi', allow(...attendanceStaff), async c => {
      const results = await recogniseIn(school, await fieldsOf(c))
      return c.json({ success: true, faceCount: results.length, results })
    })

/** Without a badge in the photo the service counts as unavailable, so that devices recognise the face themselves. */
async function recogniseIn(school: School, { photoBase64 }: Fields) {
  const badges = await readBadges(textOf(photoBase64))
  if (badges.length === 0) throw new Refusal(503, ['Layanan wajah tidak tersedia.'])
  return badges.map(({ studentId, bbox }) => {
    const student = school.studentById(studentId)
    // A badge with an unknown id still gives a result, so faceCount covers every badge and each
    // box keeps its answer.
    if (!student) return { bbox, isMatch: false, similarity: 0 }
    const { id, nis, name, room, className } = student
    const candidate = { id, nis, namaLengkap: name, namaKamar: room, namaKelas: className }
    // The match rests on the badge's id, so the similarity is a fixed number and not a
    // measurement.
    return { bbox, isMatch: true, similarity: 91, candidate }
  })
}
