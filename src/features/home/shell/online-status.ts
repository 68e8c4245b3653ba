import { connectivityServiceProvider } from '@/core/api/connectivity'
import { Notifier, notifierProvider } from '@/core/state'

/** Null until the device has answered, so that nothing is shown as offline by mistake. */
class OnlineStatus extends Notifier<boolean | null> {
  protected override start(watching: AbortSignal): void {
    const connectivity = this.container.get(connectivityServiceProvider)
    const note = (online: boolean) => {
      this.state = online
    }
    connectivity.watchOnline(note, watching)
    // Only changes are reported, and a device may start without a network.
    connectivity.hasConnection().then(
      online => !watching.aborted && note(online),
      () => {},
    )
  }
}

export const onlineStatusProvider = notifierProvider((_watch, container) => new OnlineStatus(container, null))
