export { PasswordEntry, SelectEntry, TextEntry } from './entries'
export { ProblemBox } from './ProblemBox'
