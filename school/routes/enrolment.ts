/*
 * Shows whether a student's face is enrolled, with the sample photos and the main photo, and
 * removes the enrolment on request. Each route first looks up the student and answers 404 for an
 * unknown id.
 */
import { Hono } from 'hono'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import { attendanceStaff } from '../staff'
import { photoPath } from '../wire'

/** What a device shows of a student's enrolment, and its deletion. */
export const enrolment: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/absensi/face-enrollment/:id', allow(...attendanceStaff), c => {
      const student = school.studentById(c.req.param('id'))
      if (!student) throw notFound('Santri')
      const { face, facePhotos: samplePhotos } = student
      // Enrolled means that face isn't undefined, so clearing it with null would still read as
      // enrolled.
      const data = { isEnrolled: face !== undefined, samplePhotos, masterFoto: photoPath(student) }
      return c.json({ success: true, data: { ...data, embedding: face?.faceEmbedding ?? null } })
    })

    .delete('/absensi/face-enrollment/:id', allow(...attendanceStaff), c => {
      const student = school.studentById(c.req.param('id'))
      if (!student) throw notFound('Santri')
      student.face = student.facePhotos = undefined
      // The enrolment time disappears together with face, so this stamp is what records when the
      // deletion happened.
      student.changedAt = school.now()
      return c.body(null, 204)
    })

    .get('/siswa/foto', allow(...attendanceStaff), c => {
      const student = school.studentById(c.req.query('id') ?? '')
      if (!student) throw notFound('Santri')
      return c.json({ success: true, data: { foto: photoPath(student) } })
    })
