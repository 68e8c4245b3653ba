import { platformProvider } from '@/core/device'
import type { Container } from '@/core/state'
import { overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { UpdateDialog } from './UpdateDialog'
import type { AppVersionInfo } from './version-info'
import { downloadPage } from './version-sources'

/** True when the person puts it off with "Tutup"; nothing when the dialog was closed in another way. */
export async function offerUpdate(
  container: Container,
  info: AppVersionInfo,
  mandatory: boolean,
): Promise<boolean | undefined> {
  const { appInfo, host, links } = container.get(platformProvider)
  let isOpen = true

  const openDownloadPage = async () => {
    const address = downloadPage(info.downloadPageUrl)
    if (!(await links.open(address))) console.warn(`⚠️ [AppUpdateService] launchUrl error: ${address}`)
  }
  /** In a browser there is no download page: the application fetches and starts its new version itself. */
  const renewItself = async () => {
    const found = await appInfo.fetchUpdate()
    // Whoever has closed the dialog meanwhile may be filling in a form, which a restart would lose.
    if (!isOpen) return true
    if (found === 'ready') await appInfo.startUpdate()
    else
      container
        .get(snackbarsProvider.notifier)
        .show('Versi baru belum dapat diunduh ke perangkat ini. Coba lagi nanti.')
    return found === 'ready'
  }

  // A browser starts the new version by reloading, which closes everything above the home screen.
  const liesOverHome =
    container.get(pageStackProvider.notifier).canPop ||
    container.get(overlaysProvider).some(({ open }) => open)
  const losesEntries = !host.isPresent && liesOverHome

  const answer = await container.get(overlaysProvider.notifier).dialog<boolean>(
    close => {
      const update = async () => {
        if (!host.isPresent) {
          // If the new version cannot be fetched, even a mandatory dialog closes, so that people can go on working.
          if (!(await renewItself())) close(false)
          return
        }
        void openDownloadPage()
        if (!mandatory) close(false)
      }
      const putOff = () => close(true)
      return (
        <UpdateDialog
          info={info}
          mandatory={mandatory}
          losesEntries={losesEntries}
          update={update}
          putOff={putOff}
        />
      )
    },
    { dismissible: !mandatory, width: 400 },
  )
  isOpen = false
  return answer
}
