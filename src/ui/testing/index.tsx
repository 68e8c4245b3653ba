import CssBaseline from '@mui/material/CssBaseline'
import { StyledEngineProvider, ThemeProvider } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { render } from 'vitest-browser-react'
import { platformProvider } from '@/core/device'
import { createContainer, type Override } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { OverlayHost, SnackbarHost } from '../overlays'
import { ContainerScope } from '../state'
import { type Brightness, buildDarkTheme, buildLightTheme, setAppBrightness } from '../theme'
import '../theme/global.css'

interface Surroundings {
  brightness?: Brightness
  overrides?: Override[]
}

/** Shows something as the application would, on a scripted device; for browser tests. */
export async function renderInApp(
  content: ReactNode,
  { brightness = 'light', overrides = [] }: Surroundings = {},
) {
  const device = scriptedPlatform()
  const container = createContainer(
    platformProvider.overrideWith(() => device),
    ...overrides,
  )
  setAppBrightness(brightness)
  const inApp = (shown: ReactNode) => (
    <ContainerScope container={container}>
      <StyledEngineProvider injectFirst>
        <ThemeProvider theme={brightness === 'dark' ? buildDarkTheme() : buildLightTheme()}>
          <CssBaseline />
          {shown}
          <OverlayHost />
          <SnackbarHost />
        </ThemeProvider>
      </StyledEngineProvider>
    </ContainerScope>
  )
  const screen = await render(inApp(content))
  return { container, device, show: (next: ReactNode) => screen.rerender(inApp(next)) }
}
