/** The roles that take the attendance of students. */
export const attendanceStaff = ['pengurus', 'admin', 'guru', 'ubudiyah', 'satpam']
