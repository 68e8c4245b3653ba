export { CachedAvatar } from './CachedAvatar'
export { firstLetter, InitialsAvatar } from './InitialsAvatar'
export { StudentAvatar } from './StudentAvatar'
export { buildPhotoImage, buildStudentPhoto } from './student-photos'
