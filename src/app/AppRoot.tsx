import CssBaseline from '@mui/material/CssBaseline'
import { StyledEngineProvider, ThemeProvider } from '@mui/material/styles'
import useMediaQuery from '@mui/material/useMediaQuery'
import { useEffect, useMemo, useState } from 'react'
import type { Container } from '@/core/state'
import { MainNavigationShell } from '@/features/home'
import { OverlayHost, SnackbarHost } from '@/ui/overlays'
import { ErrorBoundary, PageStackView } from '@/ui/pages'
import { ContainerScope, useContainer, useWatch } from '@/ui/state'
import {
  brightnessOf,
  buildDarkTheme,
  buildLightTheme,
  setAppBrightness,
  themeModeProvider,
} from '@/ui/theme'
import { DatabaseNotice } from './DatabaseNotice'
import { DeviceRefused } from './DeviceRefused'
import { InitFailure } from './InitFailure'
import { runApplication } from './run'

export function AppRoot({ container, initError }: { container: Container; initError: string | null }) {
  if (initError) return <InitFailure reason={initError} />
  return (
    <ContainerScope container={container}>
      <Application />
    </ContainerScope>
  )
}

function Application() {
  const container = useContainer()
  const mode = useWatch(themeModeProvider)
  // Watched so that the app follows at once when the device turns light or dark.
  const deviceIsDark = useMediaQuery('(prefers-color-scheme: dark)')
  const theme = useMemo(() => {
    const brightness = mode === 'system' && deviceIsDark ? 'dark' : brightnessOf(mode)
    setAppBrightness(brightness)
    return brightness === 'dark' ? buildDarkTheme() : buildLightTheme()
  }, [mode, deviceIsDark])
  const [deviceFlagged, setDeviceFlagged] = useState(false)
  useEffect(() => {
    const ended = new AbortController()
    runApplication(container, () => setDeviceFlagged(true), ended.signal)
    return () => ended.abort()
  }, [container])
  return (
    // Material's styles come first in the page, so that our own style sheets override them.
    <StyledEngineProvider injectFirst>
      <ThemeProvider theme={theme}>
        <CssBaseline />
        <ErrorBoundary>
          <DatabaseNotice />
          {deviceFlagged ? <DeviceRefused /> : <PageStackView Frame={MainNavigationShell} />}
          <OverlayHost />
          <SnackbarHost />
        </ErrorBoundary>
      </ThemeProvider>
    </StyledEngineProvider>
  )
}
