export {
  AppPalette,
  type Brightness,
  isDarkMode,
  paletteColour,
  setAppBrightness,
} from './palette'
export { buildDarkTheme, buildLightTheme } from './theme'
export {
  applyThemeModeBrightness,
  brightnessOf,
  ThemeModeNotifier,
  themeModeProvider,
} from './theme-mode'
