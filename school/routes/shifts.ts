import { Hono } from 'hono'
import { formatWib } from '@/core/time'
import type { DutySchedule } from '../data/duty'
import { Refusal, textOf } from '../fields'
import { allow, fieldsOf, notFound, type Routes, type SchoolEnv } from '../http'
import { tell } from '../news'
import { atWib, day, hour, minute } from '../time'

interface Request {
  id: string
  status: string
  reason: string
  createdAt: string
}

/** Holds copies of the schedules, so that the agreement stays readable after they have changed. */
interface Swap extends Request {
  own: DutySchedule
  wanted: DutySchedule
}

interface Leave extends Request {
  schedule: DutySchedule
}

const swapAnswers = new Map([
  ['APPROVED', { done: 'Disetujui', does: 'menyetujui' }],
  ['REJECTED', { done: 'Ditolak', does: 'menolak' }],
  ['CANCELLED', { done: 'Dibatalkan', does: 'membatalkan' }],
])

/** How long a leave request waits for its answer. */
const thinkingTime = 2 * minute

/** Guards swap shifts among themselves, and ask to stay away from one. */
export const shifts: Routes = school => {
  const { now, duty, accounts } = school
  const isAhead = ({ status, date, startTime }: DutySchedule) =>
    status !== 'libur' && atWib(date, startTime) > now()
  const upcoming = (isWanted: (schedule: DutySchedule) => boolean) =>
    duty.schedules
      .filter(schedule => isAhead(schedule) && isWanted(schedule))
      .sort((one, other) => `${one.date} ${one.startTime}`.localeCompare(`${other.date} ${other.startTime}`))
  const nameOf = (userId: string) => accounts.find(({ id }) => id === userId)?.name

  const swaps: Swap[] = []
  const leaves: Leave[] = []
  const isPending = ({ id }: DutySchedule) =>
    swaps.some(({ status, own, wanted }) => status === 'PENDING_TARGET' && [own.id, wanted.id].includes(id))
  const request = (id: string, status: string, reason: string, ago = 0): Request => ({
    id,
    status,
    reason,
    createdAt: new Date(now().getTime() - ago).toISOString(),
  })

  // A swap request that is already open when the school starts.
  const [wanted] = upcoming(({ userId }) => userId === 'user-satpam2').slice(2)
  const [own] = upcoming(({ userId, date }) => userId === 'user-satpam' && date === wanted?.date)
  if (own && wanted) {
    const reason = 'Menghadiri pernikahan saudara'
    swaps.push({
      ...request('tukar-1', 'PENDING_TARGET', reason, 2 * hour),
      own: { ...own },
      wanted: { ...wanted },
    })
  }
  const past = duty.schedules.find(({ keterangan }) => keterangan)
  if (past)
    leaves.push({
      ...request('izin-1', 'APPROVED', past.keterangan ?? '', 8 * day),
      schedule: { ...past },
    })

  const scheduleRow = (schedule: DutySchedule) => {
    const { id, shiftName, startTime, endTime, date, status } = schedule
    return { id, shiftName, startTime, endTime, date, status, isPending: isPending(schedule) }
  }
  const swapRow = ({ own, wanted, ...swap }: Swap) => ({
    ...swap,
    requestingUser: { id: own.userId, name: nameOf(own.userId) },
    requestingSchedule: scheduleRow(own),
    targetUser: { id: wanted.userId, name: nameOf(wanted.userId) },
    targetSchedule: scheduleRow(wanted),
  })

  /** From now on each does the other's shift. */
  const exchange = (swap: Swap) => {
    const [own, wanted] = [swap.own, swap.wanted].map(({ id }) => duty.schedules.find(each => each.id === id))
    if (own && wanted) [own.userId, wanted.userId] = [wanted.userId, own.userId]
  }

  const shiftText = ({ shiftName, date }: DutySchedule) =>
    `${shiftName}, ${formatWib(atWib(date), 'EEEE, d MMMM')}`
  const tellOfSwap = ({ id, own, wanted }: Swap, userId: string, title: string, what: string) =>
    tell(school, userId, {
      type: 'SCHEDULE',
      title,
      body: `${what} (${shiftText(own)} dengan ${shiftText(wanted)}).`,
      data: { swapRequestId: id },
    })

  /** Refuses leave from a shift that has a swap request, or that somebody else has taken over. */
  const answerLeave = (leave: Leave) => {
    if (leave.status !== 'PENDING') return
    const schedule = upcoming(({ id }) => id === leave.schedule.id)[0]
    const isGranted = schedule?.userId === leave.schedule.userId && !isPending(schedule)
    leave.status = isGranted ? 'APPROVED' : 'REJECTED'
    if (isGranted) Object.assign(schedule, { status: 'libur', keterangan: leave.reason })
    tell(school, leave.schedule.userId, {
      type: 'LEAVE_STATUS',
      title: isGranted ? 'Izin Disetujui' : 'Izin Ditolak',
      body: `${isGranted ? 'Anda tidak perlu masuk pada' : 'Izin tidak diberikan untuk'} ${shiftText(leave.schedule)}.`,
      data: { leaveRequestId: leave.id },
    })
  }

  return new Hono<SchoolEnv>()
    .use('/schedules/*', allow('satpam', 'admin'))
    .use('/leave-requests/*', allow('satpam', 'admin'))
    .get('/schedules/upcoming', c => {
      const userId = c.get('session').account.id
      return c.json(upcoming(schedule => schedule.userId === userId).map(scheduleRow))
    })
    .get('/schedules/swap-options', c => {
      const userId = c.get('session').account.id
      const rows = upcoming(schedule => schedule.userId !== userId).map(schedule => ({
        ...scheduleRow(schedule),
        userId: schedule.userId,
        userName: nameOf(schedule.userId),
      }))
      return c.json(rows)
    })

    .get('/schedules/swap-requests', c => {
      const userId = c.get('session').account.id
      return c.json({
        incoming: swaps.filter(({ wanted }) => wanted.userId === userId).map(swapRow),
        outgoing: swaps.filter(({ own }) => own.userId === userId).map(swapRow),
      })
    })
    .post('/schedules/swap-requests', async c => {
      const userId = c.get('session').account.id
      const { requestingScheduleId, targetScheduleId, targetUserId, reason } = await fieldsOf(c)
      const [own] = upcoming(each => each.id === requestingScheduleId && each.userId === userId)
      const [wanted] = upcoming(each => each.id === targetScheduleId && each.userId === targetUserId)
      if (!own || !wanted || own.userId === wanted.userId) throw notFound('Jadwal')
      if (!textOf(reason).trim()) throw new Refusal(422, 'Alasan wajib diisi.')
      if (isPending(own) || isPending(wanted)) throw new Refusal(409, 'Jadwal sedang diajukan untuk ditukar.')
      const swap: Swap = {
        ...request(`tukar-${swaps.length + 1}`, 'PENDING_TARGET', textOf(reason)),
        own: { ...own },
        wanted: { ...wanted },
      }
      swaps.unshift(swap)
      tellOfSwap(swap, wanted.userId, 'Permintaan Tukar Shift', `${nameOf(userId)} meminta tukar shift`)
      return c.json({ success: true }, 201)
    })
    .patch('/schedules/swap-requests/:id', async c => {
      const userId = c.get('session').account.id
      const status = textOf((await fieldsOf(c)).status)
      const swap = swaps.find(({ id }) => id === c.req.param('id'))
      if (!swap) throw notFound('Pengajuan')
      const decides = status === 'CANCELLED' ? swap.own.userId : swap.wanted.userId
      if (decides !== userId) throw new Refusal(403, 'Pengajuan ini bukan untuk Anda.')
      const answer = swapAnswers.get(status)
      if (!answer) throw new Refusal(422, 'Status tidak dikenal.')
      if (swap.status !== 'PENDING_TARGET') throw new Refusal(409, 'Pengajuan ini sudah dijawab.')
      swap.status = status
      if (status === 'APPROVED') exchange(swap)
      const other = userId === swap.own.userId ? swap.wanted.userId : swap.own.userId
      tellOfSwap(
        swap,
        other,
        `Tukar Shift ${answer.done}`,
        `${nameOf(userId)} ${answer.does} pertukaran shift`,
      )
      return c.body(null, 204)
    })

    .get('/leave-requests', c => {
      const userId = c.get('session').account.id
      const own = leaves.filter(({ schedule }) => schedule.userId === userId)
      return c.json({
        data: own.map(({ schedule, ...leave }) => ({
          ...leave,
          date: schedule.date,
          schedule: scheduleRow(schedule),
        })),
      })
    })
    .post('/leave-requests', async c => {
      const userId = c.get('session').account.id
      const { scheduleId, reason } = await fieldsOf(c)
      const [schedule] = upcoming(each => each.id === scheduleId && each.userId === userId)
      if (!schedule) throw notFound('Jadwal')
      if (!textOf(reason).trim()) throw new Refusal(422, 'Alasan wajib diisi.')
      const isAsked = leaves.some(leave => leave.status === 'PENDING' && leave.schedule.id === scheduleId)
      if (isAsked) throw new Refusal(409, 'Izin untuk jadwal ini sudah diajukan.')
      const leave: Leave = {
        ...request(`izin-${leaves.length + 1}`, 'PENDING', textOf(reason)),
        schedule: { ...schedule },
      }
      leaves.unshift(leave)
      setTimeout(answerLeave, thinkingTime, leave).unref()
      return c.json({ success: true }, 201)
    })
    .patch('/leave-requests/:id/cancel', c => {
      const userId = c.get('session').account.id
      const leave = leaves.find(({ id, schedule }) => id === c.req.param('id') && schedule.userId === userId)
      if (!leave) throw notFound('Pengajuan izin')
      if (leave.status !== 'PENDING') throw new Refusal(409, 'Pengajuan ini sudah dijawab.')
      leave.status = 'CANCELLED'
      return c.body(null, 204)
    })
}
