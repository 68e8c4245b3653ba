export { AvatarCache, avatarCacheProvider } from './avatar-cache'
export { type PhotoText, readPhotoText, resolveMediaUrl, serverRoot } from './photo-text'
