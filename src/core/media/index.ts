export { AvatarCache, avatarCacheProvider } from './avatar-cache'
export { readPhotoText, resolveMediaUrl, serverRoot } from './photo-text'
export { base64Of, dataUriOf, fitted, lightPhotoText } from './picture-files'
