/*
 * Carries a check for a newer version from the question to the answer on the screen.
 * checkAndPrompt decides whether to check at all, has fetchUpdateStatus compare the installed
 * version with the published one, and then opens the fitting dialog or message. The private fields
 * keep checks from overlapping or coming too often; they live in memory, so they work only among
 * calls to the same instance.
 */
import WarningAmber from '@mui/icons-material/WarningAmber'
import { platformProvider } from '@/core/device'
import { type Container, provider } from '@/core/state'
import { overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import { AppPalette } from '@/ui/theme'
import { offerUpdate } from './offer-update'
import {
  type InstalledVersion,
  installedVersion,
  isMandatory,
  isNewerVersion,
  isTooSoon,
  snoozeMs,
} from './rules'
import { UpToDateDialog } from './UpToDateDialog'
import { type AppVersionInfo, readAppVersionInfo } from './version-info'
import { fetchVersionDocument } from './version-sources'

export interface UpdateCheck {
  /** The person asked for it. */
  readonly manual: boolean
  /** Leaves out a check that comes soon after the last one, or within a day after "Tutup". */
  readonly throttled: boolean
}

interface UpdateCheckResult extends InstalledVersion {
  readonly updateAvailable: boolean
  readonly isMandatory: boolean
  /** None when no source answered. */
  readonly info: AppVersionInfo | null
}

const log = (line: string) => console.warn(`⚠️ [AppUpdateService] ${line}`)

/** Stores nothing on the device, so an optional update is offered again at the next start. */
export class AppUpdateService {
  #isChecking = false
  /**
   * The start of the last check that ran without an error; null before that.
   */
  #lastCheckAt: number | null = null
  #snoozeUntil: number | null = null

  constructor(private readonly container: Container) {}

  /** Does nothing while another check, or its dialog, is open. */
  async checkAndPrompt({ manual, throttled }: UpdateCheck): Promise<void> {
    const now = Date.now()
    if (this.#isChecking) return
    // A check by hand goes ahead even when it is marked as throttled.
    if (throttled && !manual && isTooSoon(now, this.#lastCheckAt, this.#snoozeUntil)) return
    // Set before the first await, so a second call cannot slip in between the test above and this
    // line.
    this.#isChecking = true
    try {
      const result = await this.fetchUpdateStatus(now)
      // Reached only when nothing was thrown, so an error does not delay the next check. A check
      // that no source answered does count.
      this.#lastCheckAt = now
      // The application may have been closed down during the wait, and then there is nowhere to
      // show a dialog.
      if (this.container.disposed.aborted) return
      if (result.updateAvailable && result.info) await this.#showUpdateDialog(result.info, result.isMandatory)
      else if (manual) await this.#tellNoUpdate(result)
    } catch (error) {
      log(`checkAndPrompt error: ${error}`)
      // A check that nobody asked for fails silently on the screen and leaves only the log line.
      if (manual) this.#showFailure(`Gagal memeriksa pembaruan: ${error}`, 4000)
    } finally {
      this.#isChecking = false
    }
  }

  /**
   * Shows nothing itself. An update is mandatory only if it is newer too, so a forced version that
   * is already installed, such as build 30 on build 30 with the same name, does not open the
   * dialog.
   */
  async fetchUpdateStatus(now: number): Promise<UpdateCheckResult> {
    const installed = await this.#readInstalled()
    const document = await fetchVersionDocument(this.container.get(platformProvider).host, now)
    const info = document && readAppVersionInfo(document)
    const updateAvailable = info !== null && isNewerVersion(installed, info)
    return {
      ...installed,
      info,
      updateAvailable,
      isMandatory: updateAvailable && isMandatory(installed, info),
    }
  }

  async #readInstalled(): Promise<InstalledVersion> {
    try {
      const { version, buildNumber } = await this.container.get(platformProvider).appInfo.installed()
      return installedVersion(version, buildNumber)
    } catch (error) {
      log(`PackageInfo fallback: ${error}`)
      // Two empty texts select the fallback name and build, so the check goes on with those.
      return installedVersion('', '')
    }
  }

  async #showUpdateDialog(info: AppVersionInfo, mandatory: boolean): Promise<void> {
    let isPutOff = await offerUpdate(this.container, info, mandatory)
    // The back gesture closes every dialog, so a mandatory update is offered again.
    while (mandatory && isPutOff === undefined && !this.container.disposed.aborted) {
      // The test for disposal ends the loop, which would otherwise go on asking after the
      // container is gone.
      isPutOff = await offerUpdate(this.container, info, mandatory)
    }
    // Counted from the answer, not from the start of the check, as the dialog may have stood open
    // for long. Going ahead with the update or using the back gesture sets no pause.
    if (isPutOff) this.#snoozeUntil = Date.now() + snoozeMs
  }

  /**
   * Without info nothing was compared, so it reports the failed connection and does not claim that
   * the version is the newest.
   */
  async #tellNoUpdate({ info, currentVersion, currentBuild }: UpdateCheckResult): Promise<void> {
    if (!info) return this.#showFailure('Tidak dapat terhubung ke server pembaruan.', 3000)
    await this.container
      .get(overlaysProvider.notifier)
      .dialog(close => <UpToDateDialog version={currentVersion} build={currentBuild} close={close} />, {
        width: 400,
      })
  }

  #showFailure(text: string, durationMs: number): void {
    const { error: colour, raisedSurface: textColour } = AppPalette
    this.container
      .get(snackbarsProvider.notifier)
      .show({ text, icon: <WarningAmber fontSize="small" />, colour, textColour, durationMs })
  }
}

export const appUpdateServiceProvider = provider((_watch, container) => new AppUpdateService(container))
