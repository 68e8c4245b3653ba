import { CardReaders, type CardSource, cardUidCandidates } from '@/core/cards'
import {
  type AbsensiModel,
  filterAbsensiBySynced,
  filterKegiatanByServerId,
  type LocalDataService,
  localDataServiceProvider,
  type SantriModel,
  watchDatabase,
} from '@/core/database'
import { platformProvider } from '@/core/device'
import { alwaysOnScreenWhile } from '@/core/screen'
import { type ScanFeedbackService, scanFeedbackServiceProvider } from '@/core/sounds'
import { type Container, Notifier } from '@/core/state'
import { syncServiceProvider } from '@/core/sync/service'
import { PrayerSessionNotifier } from '../prayer'
import {
  attendedSantriIds,
  decideScan,
  isAnotherDay,
  isAttended,
  newAttendance,
  type ScanDecision,
} from '../rules'
import { TodayRecords } from '../today'
import { CardIndex } from './card-index'
import { closedDesk, type DeskState, type RfidMode, underResult } from './desk-state'
import { offerUsbReader, reportUnreadableCard, warnAboutClock } from './dialogs'
import { type LastResult, noResult, resultOf, storeFailure, unreadableCard } from './results'
import { watchFullSync } from './sync-actions'

const RESULT_MS = 2000
const MINUTE = 60_000

const logFailure = (error: unknown) => console.error('[attendance desk]', error)

/** A tablet that sleeps and wakes must not pile up one and the same dialog. */
function oneAtATime(ask: () => Promise<void>): () => void {
  let isOpen = false
  return () => {
    if (isOpen) return
    isOpen = true
    void ask().finally(() => {
      isOpen = false
    })
  }
}

/** The desk at which students queue with their cards, for one activity. */
export class AttendanceDesk extends Notifier<DeskState> {
  readonly shownAtom = underResult(this.stateAtom)
  readonly readers: CardReaders
  /** Used only when the activity is a prayer. */
  readonly prayer: PrayerSessionNotifier
  readonly #db: LocalDataService
  readonly #feedback: ScanFeedbackService
  readonly #cards: CardIndex
  readonly #today: TodayRecords
  #loadedAt = new Date()
  #recordedCount = 0
  #resultTimer: ReturnType<typeof setTimeout> | undefined

  readonly checkScanDeviceClock = oneAtATime(() => warnAboutClock(this.container))
  readonly #offerUsbReader = oneAtATime(async () => {
    if (await offerUsbReader(this.container)) this.switchInputMode('usb')
  })

  constructor(
    container: Container,
    private readonly kegiatanId: string,
  ) {
    super(container, closedDesk)
    this.#db = container.get(localDataServiceProvider)
    this.#feedback = container.get(scanFeedbackServiceProvider)
    this.#cards = new CardIndex(this.#db.database)
    this.#today = new TodayRecords(this.#db.database)
    this.prayer = new PrayerSessionNotifier(container, kegiatanId)
    this.readers = new CardReaders(container, {
      card: (raw, source) => void this.processCardScan(raw, source),
      unreadable: () => this.#refuseUnreadableCard(),
      nfcFailed: () => this.#offerUsbReader(),
    })
  }

  protected override start(watching: AbortSignal): void {
    void this.initAttendanceScanScreen(watching)
  }

  async initAttendanceScanScreen(watching: AbortSignal): Promise<void> {
    const { container } = this
    alwaysOnScreenWhile(container, watching)
    container.get(platformProvider).lifecycle.watch(state => {
      if (state === 'paused') return
      this.checkScanDeviceClock()
      void this.refreshScanScreenData().catch(logFailure)
    }, watching)
    this.#cards.follow(watching)
    watchDatabase(
      () => this.#db.database.absensiCollection.find(filterAbsensiBySynced(false)).count(),
      waitingCount => this.patch({ waitingCount }),
      watching,
    )
    // It may have brought who was recorded at other desks.
    watchFullSync(container, () => void this.refreshScanScreenData().catch(logFailure), watching)
    const clock = setInterval(() => this.#passMinute(), MINUTE)
    watching.addEventListener('abort', () => {
      clearInterval(clock)
      this.closeScanResult()
      void container.get(syncServiceProvider.notifier).flushPendingUploads()
    })

    void this.#feedback.prepare()
    this.checkScanDeviceClock()
    if (!(await this.readers.hasNfc())) this.patch({ inputMode: 'usb' })
    await this.openDesk()
  }

  async openDesk(): Promise<void> {
    this.patch({ stage: 'loading' })
    try {
      await this.refreshScanScreenData()
    } catch (error) {
      logFailure(error)
      this.patch({ stage: 'failed' })
    }
  }

  /** Reads the activity and today's records anew. The result of another day goes. */
  async refreshScanScreenData(): Promise<void> {
    const { database } = this.#db
    const now = new Date()
    const recordedBefore = this.#recordedCount
    const [selectedKegiatan, todayRecords] = await Promise.all([
      this.kegiatanId
        ? database.kegiatanAbsensiCollection.find(filterKegiatanByServerId(this.kegiatanId)).first()
        : null,
      this.#today.read(now),
    ])
    // Who was recorded meanwhile may be missing from what was read.
    if (recordedBefore !== this.#recordedCount) return this.refreshScanScreenData()

    const { stage, selectedKegiatan: kegiatanBefore } = this.state
    this.patch({
      ...(isAnotherDay(this.#loadedAt, now) && noResult),
      stage: selectedKegiatan ? (stage === 'processing' ? stage : 'ready') : 'noKegiatan',
      selectedKegiatan,
      todayRecords,
      attendedSantriIds: attendedSantriIds(todayRecords, this.kegiatanId),
    })
    this.#loadedAt = now
    if (!selectedKegiatan !== !kegiatanBefore) this.restartReaderForMode()
  }

  async processCardScan(raw: string, source: CardSource): Promise<void> {
    if (this.state.stage !== 'ready') return
    this.patch({ stage: 'processing' })
    const now = new Date()
    let santri: SantriModel | null = null
    try {
      if (isAnotherDay(this.#loadedAt, now)) await this.refreshScanScreenData()
      const { selectedKegiatan: kegiatan, attendedSantriIds: attended } = this.state
      if (!kegiatan) return
      const uid = cardUidCandidates(raw, source)[0] ?? ''
      console.debug(`🔑 [RFID] Raw: "${raw}" → Normalized (decimal): "${uid}"`)
      santri = await this.#cards.find(raw, source)
      const decision = decideScan({ santri, kegiatan, attended, prayerSession: this.prayer.at(now), now })
      const { status } = decision
      if (santri && isAttended(status)) {
        const record = newAttendance({ santri, kegiatan, status, now, rfidUid: uid })
        await this.#db.saveAttendanceRecord(record)
        this.#addRecord(record)
      }
      this.#play(decision)
      this.#show(resultOf({ decision, santri, kegiatan, uid, now }))
    } catch (error) {
      logFailure(error)
      this.#feedback.playErrorFeedback()
      this.#show(storeFailure(santri, now, error))
    }
  }

  /** A desk that stays lit overnight begins the new day with an empty list. */
  #passMinute(): void {
    if (isAnotherDay(this.#loadedAt, new Date())) void this.refreshScanScreenData().catch(logFailure)
  }

  closeScanResult(): void {
    clearTimeout(this.#resultTimer)
    if (this.state.scanResult) this.patch({ scanResult: null })
  }

  switchInputMode(inputMode: RfidMode): void {
    if (inputMode === this.state.inputMode) return
    this.patch({ inputMode })
    this.restartReaderForMode()
  }

  /** Without an activity there is nothing to read cards for. */
  restartReaderForMode(): void {
    this.readers.read(this.state.selectedKegiatan ? this.state.inputMode : null)
  }

  #refuseUnreadableCard(): void {
    this.#feedback.playErrorFeedback()
    clearTimeout(this.#resultTimer)
    this.patch(unreadableCard(new Date()))
    reportUnreadableCard(this.container)
  }

  #addRecord(record: AbsensiModel): void {
    this.#recordedCount += 1
    const { santriServerId, kegiatanServerId } = record
    const others = this.state.todayRecords.filter(
      each => each.santriServerId !== santriServerId || each.kegiatanServerId !== kegiatanServerId,
    )
    this.patch({
      todayRecords: [record, ...others],
      attendedSantriIds: new Set(this.state.attendedSantriIds).add(santriServerId),
    })
    this.container.get(syncServiceProvider.notifier).countPendingUpload()
  }

  #play({ status }: ScanDecision): void {
    if (isAttended(status)) this.#feedback.playSuccessFeedback()
    else if (status === 'Error') this.#feedback.playErrorFeedback()
    else if (status === 'Sudah Absen') this.#feedback.playAlreadyScannedFeedback()
    else this.#feedback.playWindowFeedback()
  }

  /** Replaces a result that is still showing. */
  #show(result: LastResult): void {
    this.patch({ stage: this.state.selectedKegiatan ? 'ready' : 'noKegiatan', ...result })
    clearTimeout(this.#resultTimer)
    this.#resultTimer = setTimeout(() => this.closeScanResult(), RESULT_MS)
  }
}
