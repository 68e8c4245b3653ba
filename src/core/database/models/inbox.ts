import { date, flag, integer, model, orNull, type RecordOf, text } from './model'

/** An entry of the user's notification inbox. */
export const NotificationModel = model('NotificationModel', {
  fields: {
    /** "local-" and a number when this device made it. */
    serverId: text,
    /** "local" when this device made it. */
    userId: text,
    title: text,
    body: text,
    type: text,
    /** JSON. */
    data: orNull(text),
    sentAt: date,
    isRead: flag,
  },
  key: 'serverId',
})
export type NotificationModel = RecordOf<typeof NotificationModel>

/** An entry of the menu that the school configured for the user's role. */
export const MobileMenuConfigModel = model('MobileMenuConfigModel', {
  fields: {
    menuKey: orNull(text),
    label: orNull(text),
    orderIndex: orNull(integer),
    /** Joined by commas. */
    visibleRoles: orNull(text),
    isActive: orNull(flag),
  },
  key: 'menuKey',
  replaces: true,
})
export type MobileMenuConfigModel = RecordOf<typeof MobileMenuConfigModel>
