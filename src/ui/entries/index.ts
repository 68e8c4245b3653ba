export { NoteEntry, PasswordEntry, SelectEntry, TextEntry } from './entries'
export { ProblemBox } from './ProblemBox'
