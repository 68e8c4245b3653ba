import { platformProvider } from '@/core/device'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import type { KeptKey } from '@/platform/preferences'
import { type Brightness, setAppBrightness } from './palette'

const STORED: KeptKey = 'theme_mode_pref'

const modes = ['system', 'light', 'dark'] as const
export type ThemeMode = (typeof modes)[number]

function platformBrightness(): Brightness {
  return matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light'
}

export const brightnessOf = (mode: ThemeMode): Brightness => (mode === 'system' ? platformBrightness() : mode)

export function applyThemeModeBrightness(mode: ThemeMode): void {
  setAppBrightness(brightnessOf(mode))
}

/** The application has no setting for the mode, but it follows one that is stored on the device. */
export class ThemeModeNotifier extends Notifier<ThemeMode> {
  constructor(container: Container) {
    super(container, 'light')
    this.#load()
  }

  async #load() {
    const stored = await this.container.get(platformProvider).preferences.text(STORED)
    const mode = modes.find(each => each === stored) ?? 'light'
    this.state = mode
    applyThemeModeBrightness(mode)
  }
}

export const themeModeProvider = notifierProvider((_watch, container) => new ThemeModeNotifier(container))
