import { createTheme, type Theme } from '@mui/material/styles'
import { type Brightness, type Colour, paletteColour } from './palette'

export const buildLightTheme = (): Theme => buildTheme('light')
export const buildDarkTheme = (): Theme => buildTheme('dark')

function buildTheme(brightness: Brightness): Theme {
  const colour = (name: Colour) => paletteColour(name, brightness)
  const fontFamily = '"Inter Variable", Inter, system-ui, sans-serif'
  return createTheme({
    palette: {
      mode: brightness,
      primary: { main: colour('brand'), contrastText: colour('onBrand') },
      secondary: { main: colour('accent'), contrastText: colour('onAccent') },
      error: { main: colour('error') },
      background: { default: colour('pageBackground'), paper: colour('raisedSurface') },
      text: { primary: colour('textPrimary'), secondary: colour('textSecondary') },
      divider: colour('outlineSoft'),
    },
    typography: {
      fontFamily,
      fontSize: 14,
      button: { textTransform: 'none', fontWeight: 700, fontSize: 14 },
      h6: { fontSize: 18, fontWeight: 700 },
    },
    shape: { borderRadius: 20 },
    // People tap twice. What closes lies over the page until the second tap is over.
    transitions: { duration: { leavingScreen: 300 } },
    components: {
      MuiCssBaseline: { styleOverrides: { body: { WebkitTapHighlightColor: 'transparent' } } },
      MuiButtonBase: {
        styleOverrides: {
          root: { '&:focus-visible': { outline: '3px solid var(--focus)', outlineOffset: 2 } },
        },
      },
      MuiButton: {
        defaultProps: { disableElevation: true },
        styleOverrides: {
          // Material's least width of 64 points would let large text run out of a button that shares its row.
          root: {
            borderRadius: 20,
            padding: '14px 20px',
            lineHeight: 1.3,
            minWidth: 'min-content',
            minHeight: 48,
          },
          sizeSmall: { padding: '8px 14px', minHeight: 44, fontSize: 13 },
          text: { padding: '10px 14px' },
          outlined: { borderWidth: 1.5, '&:hover': { borderWidth: 1.5 } },
        },
      },
      MuiCard: {
        defaultProps: { elevation: 0 },
        styleOverrides: {
          root: { borderRadius: 28, backgroundColor: colour('panel'), backgroundImage: 'none' },
        },
      },
      MuiModal: {
        defaultProps: {
          // Material closes the uppermost layer; the browser's own request would close the next one, too.
          onKeyDown: event => {
            if (event.key === 'Escape') event.preventDefault()
          },
          // A tap that is swallowed because it is the second one leaves the focus, and the keyboard, where they are.
          onMouseDown: event => {
            if (event.target === event.currentTarget) event.preventDefault()
          },
        },
      },
      MuiPaper: { styleOverrides: { root: { backgroundImage: 'none' } } },
      MuiDialog: {
        styleOverrides: {
          paper: {
            borderRadius: 28,
            backgroundColor: colour('raisedSurface'),
            // Beside buttons that stay in sight there would be no room for what they are about.
            '@media (max-height: 400px)': { display: 'block' },
          },
        },
      },
      MuiDialogActions: { styleOverrides: { root: { flexWrap: 'wrap', padding: '8px 20px 20px' } } },
      MuiDrawer: {
        styleOverrides: { paper: { backgroundColor: colour('raisedSurface') } },
      },
      MuiOutlinedInput: {
        styleOverrides: {
          root: {
            borderRadius: 20,
            backgroundColor: colour('panel'),
            // Large text takes a second line.
            '& select.MuiInputBase-input': { height: 'auto', whiteSpace: 'normal' },
            '& .MuiOutlinedInput-notchedOutline': { borderColor: colour('outlineSoft') },
            // It places the line around the field.
            '& legend': { textSizeAdjust: 'none' },
            '&.Mui-focused .MuiOutlinedInput-notchedOutline': {
              borderWidth: 2,
              borderColor: colour('brand'),
            },
            '&.Mui-disabled .MuiOutlinedInput-notchedOutline': {
              borderColor: `color-mix(in srgb, ${colour('outlineSoft')} 50%, transparent)`,
            },
          },
        },
      },
      MuiInputLabel: { styleOverrides: { root: { fontSize: 14, color: colour('textSecondary') } } },
      // Around a tab its row would cut the ring off.
      MuiTab: {
        styleOverrides: { root: { color: colour('textQuiet'), '&:focus-visible': { outlineOffset: -3 } } },
      },
      MuiIconButton: { styleOverrides: { root: { minWidth: 44, minHeight: 44 } } },
      // The places of icons are measured in points: in a browser set to large text they would run out of them.
      MuiSvgIcon: {
        styleOverrides: {
          fontSizeSmall: { fontSize: 20 },
          fontSizeMedium: { fontSize: 24 },
          fontSizeLarge: { fontSize: 35 },
        },
      },
      MuiTooltip: { defaultProps: { enterDelay: 600 } },
    },
  })
}
