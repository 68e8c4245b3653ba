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
    // People tap twice. A closing dialog stays over the page until the second tap is over.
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
          // Material closes the top layer itself. The browser's own close request would also close the next one.
          onKeyDown: event => {
            if (event.key === 'Escape') event.preventDefault()
          },
          // The second tap of a double tap must not take the focus away, or the phone's keyboard would close.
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
            // On a display this low, buttons that always stay in sight would leave no room for the dialog's content.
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
            // The outline runs through the middle of the legend, so the legend must not grow with the text.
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
      // The row of tabs would cut off a ring that lies outside the tab.
      MuiTab: {
        styleOverrides: { root: { color: colour('textQuiet'), '&:focus-visible': { outlineOffset: -3 } } },
      },
      MuiIconButton: { styleOverrides: { root: { minWidth: 44, minHeight: 44 } } },
      // The room for icons is measured in points. Icons that grew with the browser's text would not fit.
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
