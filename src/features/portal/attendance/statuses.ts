/** How a student's attendance is told, in the order of the summary. */
export const statusColours = {
  Hadir: '#059669',
  Terlambat: '#D97706',
  Izin: '#2563EB',
  Sakit: '#7C3AED',
  Alpa: '#DC2626',
} as const

export type AttendanceStatus = keyof typeof statusColours

export const attendanceStatuses = Object.keys(statusColours) as AttendanceStatus[]

/** None for a status that only the school knows. */
export const colourOf = (status: string): string | undefined =>
  statusColours[
    attendanceStatuses.find(each => each.toLowerCase() === status.toLowerCase()) as AttendanceStatus
  ]
