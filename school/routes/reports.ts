/*
 * Lets an account see whom it may write to, send a report and read back its own. The same
 * recipientsOf serves the list and the sending, so a family cannot reach more people than it is
 * shown. What is sent stays in memory, in a list that all accounts share, and history picks out
 * the sender's entries.
 */
import { Hono } from 'hono'
import { management } from '../data/management'
import { type Fields, Refusal, textOf } from '../fields'
import { fieldsOf, type Routes, type SchoolEnv } from '../http'
import type { Session } from '../sessions'

/** Students only read; a family reaches those who run the school from day to day. */
const mayWrite = ({ role }: Session) => role !== 'santri'
/**
 * Students count as family for what they see, although they may not write.
 */
const isFamily = ({ role }: Session) => role === 'santri' || role === 'wali_santri'

const recipientsOf = (session: Session) =>
  management.filter(({ kategori }) => !isFamily(session) || kategori === 'Pengurus Harian')

/** Reports to the management staff, with an entry for each recipient. */
export const reports: Routes = ({ now }) => {
  // Newest first, since entries are added at the front; history relies on that for its pages.
  const sent: (Fields & { sender: string })[] = []
  return new Hono<SchoolEnv>()
    .get('/lapor-pengurus/pengurus', c => {
      const session = c.get('session')
      return c.json({
        data: recipientsOf(session),
        canCreate: mayWrite(session),
        isRestrictedCategory: isFamily(session),
        targetCategory: isFamily(session) ? 'Pengurus Harian' : null,
      })
    })

    .post('/lapor-pengurus/send', async c => {
      const session = c.get('session')
      if (!mayWrite(session)) throw new Refusal(403, 'Anda tidak memiliki izin mengirim pesan.')
      const { recipientIds, message } = await fieldsOf(c)
      // Anything but a list counts as no choice and ends in the 422 below. Ids must come as text:
      // the number 3 does not match "3".
      const ids = Array.isArray(recipientIds) ? recipientIds : []
      const recipients = recipientsOf(session).filter(
        ({ id, has_phone }) => has_phone && ids.includes(`${id}`),
      )
      // Unknown ids and recipients without a phone have dropped out by now, so the limit of 20
      // applies to those who remain. Spaces around the message do not count towards its 5
      // characters.
      if (recipients.length === 0 || recipients.length > 20 || textOf(message).trim().length < 5)
        throw new Refusal(422, ['Pilih 1 sampai 20 pengurus dan tulis minimal 5 karakter.'])
      for (const { name, jabatan, kategori } of recipients)
        sent.unshift({
          sender: session.account.id,
          receiver_name: name,
          jabatan,
          kategori,
          pesan_asli: message,
          status: 'PENDING',
          error_reason: null,
          sent_at: null,
          created_at: now().toISOString(),
        })
      return c.json({ success: true })
    })

    .get('/lapor-pengurus/history', c => {
      const session = c.get('session')
      // Missing, zero or unreadable values fall back to page 1 and 30 entries.
      const [page, limit] = [Number(c.req.query('page')) || 1, Number(c.req.query('limit')) || 30]
      const own = sent.filter(({ sender }) => sender === session.account.id)
      return c.json({ data: own.slice((page - 1) * limit, page * limit), canCreate: mayWrite(session) })
    })
}
