const messages = {
  notOpen: 'Penyimpanan data di perangkat belum siap.',
  outdated: 'Aplikasi sudah diperbarui. Muat ulang halaman ini untuk melanjutkan.',
  full: 'Penyimpanan perangkat penuh. Hapus foto, video, atau aplikasi yang tidak dipakai, lalu coba lagi.',
  duplicate: 'Data dengan nomor atau kode yang sama sudah tersimpan.',
  unavailable: 'Penyimpanan data di perangkat tidak dapat dibuka. Tutup aplikasi, lalu buka kembali.',
}

export type LocalDatabaseProblem = keyof typeof messages

/** Nothing of the failed write is stored; everything stored before is still there. */
export class LocalDatabaseError extends Error {
  override readonly name = 'LocalDatabaseError'

  constructor(
    readonly reason: LocalDatabaseProblem,
    cause?: unknown,
  ) {
    super(messages[reason], { cause })
  }

  /** Only the sentence, because people may read it. */
  override toString(): string {
    return this.message
  }
}

const reasons: Record<string, LocalDatabaseProblem> = {
  QuotaExceededError: 'full',
  ConstraintError: 'duplicate',
  DatabaseClosedError: 'unavailable',
  InvalidStateError: 'unavailable',
  MissingAPIError: 'unavailable',
  OpenFailedError: 'unavailable',
  UnknownError: 'unavailable',
}

interface Nested {
  name?: string
  inner?: Nested
  failures?: readonly Nested[]
}

/** Names what went wrong in the storage; an error that came from elsewhere stays as it is. */
export function asDatabaseError(error: unknown): unknown {
  const reason = reasonOf(error as Nested)
  return reason ? new LocalDatabaseError(reason, error) : error
}

/** The browser has ended the transaction, as it does when it closes the database. */
export function wasAborted(error: unknown): boolean {
  const known = error as Nested | undefined
  const cause = known?.inner ?? known?.failures?.[0]
  return cause ? wasAborted(cause) : known?.name === 'AbortError'
}

/** The storage wraps its errors; the innermost one names the cause. */
function reasonOf(error: Nested | undefined): LocalDatabaseProblem | undefined {
  const inner = error?.inner ?? error?.failures?.[0]
  return (inner && reasonOf(inner)) ?? reasons[error?.name ?? '']
}
