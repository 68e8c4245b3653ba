export { ScanFeedbackService } from './feedback'
export { resolveSoundOption, type SoundKind, type SoundOption, soundOptionsFor } from './options'
export { defaultSoundSettings, isMuted, type SoundSettings } from './settings'
export {
  SoundSettingsNotifier,
  scanFeedbackServiceProvider,
  soundSettingsProvider,
} from './settings-notifier'
