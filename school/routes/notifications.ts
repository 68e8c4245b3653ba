import { Hono } from 'hono'
import type { Notification } from '../data/notifications'
import { textOf } from '../fields'
import { fieldsOf, notFound, type Routes, type SchoolEnv } from '../http'

export const notifications: Routes = ({ notifications: all, now }) => {
  const markRead = (notification: Notification) => {
    notification.isRead = true
    notification.changedAt = now()
  }
  return (
    new Hono<SchoolEnv>()
      /** The office writes a line to somebody; only a demo school can be asked to. */
      .post('/school/notifications', async c => {
        const { to, title, route } = await fieldsOf(c)
        all.push({
          id: `notifikasi-${all.length + 1}`,
          userId: `user-${textOf(to)}`,
          title: textOf(title),
          body: 'Ketuk untuk membuka.',
          type: 'INFO',
          data: { route: textOf(route) },
          isRead: false,
          sentAt: now().toISOString(),
          changedAt: now(),
        })
        return c.json({ success: true })
      })
      .patch('/notifications/read-all', c => {
        const { id } = c.get('session').account
        for (const notification of all)
          if (notification.userId === id && !notification.isRead) markRead(notification)
        return c.json({ success: true })
      })
      .patch('/notifications/:id/read', c => {
        const { id } = c.get('session').account
        const notification = all.find(item => item.id === c.req.param('id') && item.userId === id)
        if (!notification) throw notFound('Pemberitahuan')
        markRead(notification)
        return c.json({ success: true })
      })
  )
}
