import { Hono } from 'hono'
import { etag } from 'hono/etag'
import { notFound, type Routes, type SchoolEnv } from '../http'
import { photoOf } from '../photo'

/** Photos need no token: the app loads them like any other picture. */
export const photos: Routes = ({ studentById }) =>
  new Hono<SchoolEnv>().get('/uploads/foto/:file{.+\\.png}', etag(), c => {
    const student = studentById(c.req.param('file').replace('.png', ''))
    if (!student) throw notFound('Foto')
    return c.body(photoOf(student), 200, { 'content-type': 'image/png' })
  })
