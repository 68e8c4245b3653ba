import { Hono } from 'hono'
import { Refusal } from '../fields'
import { allow, type Routes, type SchoolEnv } from '../http'
import { attendanceStaff } from '../staff'

export const faces: Routes = school =>
  new Hono<SchoolEnv>()
    .get('/absensi/face-embeddings', allow(...attendanceStaff), c => {
      const { page = '1', limit = '100', since } = c.req.query()
      const enrolled = school.students.filter(
        ({ face }) => face && (!since || new Date(face.faceEnrolledAt) >= new Date(since)),
      )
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

    // This school recognises nobody: the devices do.
    .post('/absensi/:service{face-verify|face-verify-multi}', allow(...attendanceStaff), () => {
      throw new Refusal(503, ['Layanan wajah tidak tersedia.'])
    })
