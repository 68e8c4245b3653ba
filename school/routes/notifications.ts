import { Hono } from 'hono'
import type { Notification } from '../data/notifications'
import { notFound, type Routes, type SchoolEnv } from '../http'

export const notifications: Routes = ({ notifications: all, now }) => {
  const markRead = (notification: Notification) => {
    notification.isRead = true
    notification.changedAt = now()
  }
  return new Hono<SchoolEnv>()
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
}
