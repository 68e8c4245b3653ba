export { enterSavesNothing } from './enter-key'
export { NoteEntry, PasswordEntry, PickedEntry, SelectEntry, TextEntry } from './entries'
export { entriesGetLost } from './lost-entries'
export { ProblemBox } from './ProblemBox'
