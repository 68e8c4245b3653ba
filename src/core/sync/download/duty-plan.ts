import { PostModel, PostScheduleModel, ScheduleModel, ShiftModel, SpecialTaskModel } from '@/core/database'
import { formatClock } from '@/core/time'
import type { ServerRecord } from './server-record'

export function readShift(from: ServerRecord): ShiftModel {
  return ShiftModel.whole({
    serverId: from.id('id'),
    name: from.text('name') ?? '',
    startTime: formatClock(from.text('startTime') ?? '00:00'),
    endTime: formatClock(from.text('endTime') ?? '00:00'),
  })
}

export function readSchedule(from: ServerRecord): ScheduleModel {
  return ScheduleModel.whole({
    serverId: from.id('id'),
    userId: from.id('userId'),
    shiftId: from.id('shiftId'),
    shiftName: from.text('shiftName') ?? '',
    startTime: formatClock(from.text('startTime') ?? ''),
    endTime: formatClock(from.text('endTime') ?? ''),
    date: from.text('date') ?? '',
    status: from.text('status') ?? 'menunggu',
    assignmentType: from.text('assignmentType') ?? 'NORMAL',
    replacedUserId: from.form('replacedUserId'),
    guardIndex: from.integer('guardIndex') ?? 1,
  })
}

export function readPost(from: ServerRecord): PostModel {
  return PostModel.whole({
    serverId: from.id('id'),
    qrCodeString: from.id('qrCodeString').toUpperCase(),
    postName: from.text('postName') ?? '',
    lat: from.number('lat') ?? 0,
    lng: from.number('lng') ?? 0,
    radiusLimit: from.integer('radiusLimit') ?? 5,
    orderIndex: from.integer('orderIndex') ?? 0,
  })
}

export function readPostSchedule(from: ServerRecord): PostScheduleModel {
  return PostScheduleModel.whole({
    serverId: from.id('id', 'serverId'),
    postId: from.id('postId'),
    shiftId: from.id('shiftId'),
    assignedUserId: from.form('assignedUserId'),
    activeDays: from.text('activeDays') ?? '1,2,3,4,5,6',
    timeStart: formatClock(from.text('timeStart') ?? '00:00'),
    timeEnd: formatClock(from.text('timeEnd') ?? '23:59'),
    guardIndex: from.integer('guardIndex') ?? 1,
    keterangan: from.text('keterangan', 'keteranganTugas'),
  })
}

export function readSpecialTask(from: ServerRecord, now: Date): SpecialTaskModel {
  return SpecialTaskModel.whole({
    serverId: from.id('id'),
    qrCodeString: from.id('qrCodeString').toUpperCase(),
    eventName: from.text('eventName') ?? '',
    date: from.text('date') ?? '',
    startTime: formatClock(from.text('startTime') ?? ''),
    endTime: formatClock(from.text('endTime') ?? ''),
    lat: from.number('lat') ?? 0,
    lng: from.number('lng') ?? 0,
    radiusLimit: from.integer('radiusLimit') ?? 10,
    honor: from.integer('honor') ?? 25_000,
    description: from.text('description'),
    createdAt: from.date('createdAt') ?? now,
  })
}
