interface StatusLook {
  readonly label: string
  readonly colour: string
  /** In the history only how a letter ended counts. */
  readonly historyLabel?: string
}

const GREY = '#5F6B66'

/** In the order in which a request goes its way. */
const looks: Readonly<Record<string, StatusLook>> = {
  DIAJUKAN: { label: 'Diajukan', colour: '#0D47A1' },
  DICETAK: { label: 'Lembar dicetak', colour: '#B45309' },
  BERKAS_LENGKAP: { label: 'Berkas lengkap', colour: '#6A1B9A' },
  TERBIT: { label: 'Surat terbit', colour: '#2E7D32', historyLabel: 'Surat terbit' },
  DIBATALKAN: { label: 'Dibatalkan', colour: GREY, historyLabel: 'Dibatalkan' },
  DATA_LAMA: { label: 'DATA_LAMA', colour: GREY, historyLabel: 'Data lama' },
}

export const isIssued = (status: string) => status === 'TERBIT'

export const isInProgress = ({ status }: { readonly status: string }) =>
  !isIssued(status) && status !== 'DIBATALKAN'

export const requestStatus = (status: string): StatusLook => looks[status] ?? { label: status, colour: GREY }

export const letterStatus = (status: string): StatusLook => ({
  label: looks[status]?.historyLabel ?? status,
  colour: isIssued(status) ? requestStatus(status).colour : GREY,
})
