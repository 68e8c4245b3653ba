import { SchoolRecords } from '@/core/api/school-records'
import { Notifier, notifierProvider } from '@/core/state'
import { keepRenewed } from '@/core/sync/renewal'

/** On a line that has fallen silent, people want to hear of it. */
export const FAMILY_PATIENCE_MS = 25_000

/** Changes whenever the school tells something: what is shown of a student may be older. */
class FamilyNews extends Notifier<object> {
  heard(): void {
    this.state = {}
  }
}

export const familyNewsProvider = notifierProvider((_watch, container) => new FamilyNews(container, {}))

/**
 * Asked for again with each piece of news, too. The home screen watches all day: who takes the phone out in the evening
 * must not see the morning's balance.
 */
export class FamilyRecords<T> extends SchoolRecords<T> {
  protected override start(watching: AbortSignal): void {
    super.start(watching)
    const catchUp = keepRenewed(
      this.container,
      {
        renew: () => this.reload({ isQuiet: true }),
        reload: () => this.reload(),
        isLoading: () => this.state.isLoading,
        hasFailed: () => !!this.state.failure,
      },
      watching,
    )
    watching.addEventListener('abort', this.container.sub(familyNewsProvider, catchUp))
  }
}
