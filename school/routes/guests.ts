/*
 * Lets attendance staff list the guests and check one out. Checkout reads the stored record and
 * puts it back whole, with the exit time added.
 */
import { Hono } from 'hono'
import { allow, notFound, type Routes, type SchoolEnv } from '../http'
import { attendanceStaff } from '../staff'

/** The guest book. New guests come with the devices' uploads. */
export const guests: Routes = ({ records, now }) =>
  new Hono<SchoolEnv>()
    .get('/guests', allow(...attendanceStaff), c => c.json({ data: records.guests.all() }))

    .patch('/guests/:id/checkout', allow(...attendanceStaff), c => {
      const guest = records.guests.get(c.req.param('id'))
      if (!guest) throw notFound('Tamu')
      // The first exit time stays: a repeated checkout keeps it and still answers 204.
      records.guests.put({ ...guest, exitTime: guest.exitTime ?? now().toISOString() })
      return c.body(null, 204)
    })
