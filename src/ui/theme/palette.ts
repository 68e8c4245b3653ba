const colours = {
  brand: ['#105647', '#78D8BE'],
  onBrand: ['#FFFFFF', '#00382D'],
  accent: ['#765A1B', '#93D3BF'],
  onAccent: ['#FFFFFF', '#00382C'],
  error: ['#BA1A1A', '#FFB4AB'],
  surface: ['#FCF9F8', '#0F1513'],
  textPrimary: ['#2E2E2E', '#DEE4E0'],
  textSecondary: ['#7A7A7A', '#BDC9C4'],
  /** For small texts, which in `textSecondary` are too pale to read. */
  textQuiet: ['#636363', '#BDC9C4'],
  panel: ['#F9FBF9', '#1B211F'],
  outline: ['#707975', '#87938E'],
  outlineSoft: ['#BFC9C4', '#3E4945'],
  pageBackground: ['#E7EFEA', '#0F1513'],
  raisedSurface: ['#FFFFFF', '#252B29'],
  brandDeep: ['#2E5444', '#78D8BE'],
  brandSoft: ['#C2EBD6', '#3EA089'],
  errorSoft: ['#FFDAD6', '#93000A'],
  accentSoft: ['#FED88C', '#055141'],
} as const satisfies Record<string, readonly [light: string, dark: string]>

export type Colour = keyof typeof colours
export type Brightness = 'light' | 'dark'

const names = Object.keys(colours) as Colour[]
const cssName = (colour: Colour) => `--${colour.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`)}`

let appBrightness: Brightness = 'light'

export const isDarkMode = (): boolean => appBrightness === 'dark'

/** Every colour lookup and every style sheet follows this one value. */
export function setAppBrightness(brightness: Brightness): void {
  appBrightness = brightness
  if (typeof document === 'undefined') return
  const root = document.documentElement
  root.dataset.brightness = brightness
  root.style.colorScheme = brightness
  for (const name of names) root.style.setProperty(cssName(name), paletteColour(name))
}

/** The colour's value now: for canvases, and for libraries that compute with colours. */
export function paletteColour(colour: Colour, brightness: Brightness = appBrightness): string {
  return colours[colour][brightness === 'dark' ? 1 : 0]
}

/** The colours as style sheets name them; they change with the brightness by themselves. */
export const AppPalette = Object.fromEntries(names.map(name => [name, `var(${cssName(name)})`])) as Record<
  Colour,
  string
>
