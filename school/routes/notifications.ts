/*
 * Creates notifications and marks them as read. All routes work on the one list that the school
 * holds, and marking changes its objects in place.
 */
import { Hono } from 'hono'
import type { Notification } from '../data/notifications'
import { textOf } from '../fields'
import { fieldsOf, notFound, type Routes, type SchoolEnv } from '../http'
import { tell } from '../news'

export const notifications: Routes = school => {
  const { notifications: all, now } = school
  const markRead = (notification: Notification) => {
    notification.isRead = true
    notification.changedAt = now()
  }
  return (
    new Hono<SchoolEnv>()
      /** For tests: sends a notification to somebody. */
      .post('/school/notifications', async c => {
        // The receiver is given without its prefix: "budi" reaches user-budi.
        const { to, title, route } = await fieldsOf(c)
        tell(school, `user-${textOf(to)}`, {
          type: 'INFO',
          title: textOf(title),
          body: 'Ketuk untuk membuka.',
          data: { route: textOf(route) },
        })
        return c.json({ success: true })
      })
      .patch('/notifications/read-all', c => {
        const { id } = c.get('session').account
        // Those already read are skipped, so their changedAt stays; the route for a single one
        // stamps it anew each time.
        for (const notification of all)
          if (notification.userId === id && !notification.isRead) markRead(notification)
        return c.body(null, 204)
      })
      .patch('/notifications/:id/read', c => {
        const { id } = c.get('session').account
        // Id and owner must both match, so somebody else's notification gives the same 404 as an
        // unknown one.
        const notification = all.find(item => item.id === c.req.param('id') && item.userId === id)
        if (!notification) throw notFound('Pemberitahuan')
        markRead(notification)
        return c.body(null, 204)
      })
  )
}
