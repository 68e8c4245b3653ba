import type { Atom } from 'jotai/vanilla'
import type { ComponentType, ReactNode } from 'react'
import type { JsonMap } from '@/core/json'
import { type SantriProfileBundle, santriProfileBundleProvider } from '@/core/portal'
import { notYetShown, type Provider, provider, type Shown } from '@/core/state'
import type { FilterChoices } from '../monitoring-filter'
import type { Audience } from './audience'
import type { MonitoringSource } from './source'

/** What one monitoring screen adds to the frame. Declare it once, outside the component. */
export interface MonitoringKind<R> {
  readonly audience?: Audience
  readonly accentColor?: string
  /** Tells beside the title how many records there are. */
  readonly isCounted?: boolean
  /** The label of the switch to the other view, while the one for staff or the one for a child is shown. */
  readonly switchLabels?: { readonly staff: string; readonly child: string }
  /** All students' records. */
  readonly staff: {
    readonly title: string
    readonly source: MonitoringSource<R>
    readonly filters: Omit<FilterChoices, 'kamarOptions' | 'kelasOptions' | 'accentColor'>
    readonly offlineText: string
    /** `noMatch` replaces the message when a filter or a search hides all records. */
    readonly empty: Emptiness & { readonly noMatch?: string }
    readonly Card: ComponentType<{ record: R }>
    /** There is no `summary` before the school has answered. */
    readonly Summary?: ComponentType<{ summary: JsonMap | null }>
  }
  /** The records of the student whom the profile bundle covers. */
  readonly child: {
    readonly title: string
    /** Stands above the records, with their number. */
    readonly heading: string
    readonly records: ChildRecords<R>
    readonly empty: Emptiness
    readonly Card: ComponentType<{ record: R }>
    readonly Summary?: ComponentType<{ bundle: SantriProfileBundle }>
  }
}

interface Emptiness {
  readonly icon: ReactNode
  readonly title: string
  readonly message: string
}

/** A part of the bundle, or a `SchoolRecords` of its own, which is asked again together with the bundle. */
export type ChildRecords<R> = Atom<Shown<readonly R[]>> & {
  readonly notifier?: Provider<{ reload(): Promise<void> }>
}

export const fromBundle = <R>(read: (bundle: SantriProfileBundle) => readonly R[]): ChildRecords<R> =>
  provider((watch): Shown<readonly R[]> => {
    const { value } = watch(santriProfileBundleProvider)
    return value ? { value: read(value), isLoading: false, failure: false } : notYetShown
  })
