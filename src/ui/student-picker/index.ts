export { StudentPicker } from './StudentPicker'
export { StudentPickerSheet, showConfirmStudentSheet } from './StudentPickerSheet'
export { studentStatusColor } from './student-status'
