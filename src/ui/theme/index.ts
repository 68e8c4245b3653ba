export {
  AppPalette,
  type Brightness,
  type Colour,
  isDarkMode,
  paletteColour,
  setAppBrightness,
} from './palette'
export { buildDarkTheme, buildLightTheme } from './theme'
export {
  applyThemeModeBrightness,
  brightnessOf,
  type ThemeMode,
  ThemeModeNotifier,
  themeModeProvider,
} from './theme-mode'
