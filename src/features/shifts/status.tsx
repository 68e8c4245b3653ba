import { ColorTag } from '@/ui/pieces'

interface StatusLook {
  readonly label: string
  readonly color: string
  /** An answered request has an outline, so that it is seen at a glance. */
  readonly isOutlined?: boolean
}

const GREY = '#5F6B66'
const waiting = { label: 'MENUNGGU', color: '#B45309' }
const rejected = { label: 'DITOLAK', color: '#C62828', isOutlined: true }

const looks: Readonly<Record<string, StatusLook>> = {
  PENDING_TARGET: waiting,
  PENDING: waiting,
  APPROVED: { label: 'DISETUJUI', color: '#2E7D32', isOutlined: true },
  REJECTED: rejected,
  REJECTED_BY_TARGET: rejected,
  CANCELLED: { label: 'BATAL', color: GREY },
}

const lookOf = (status: string): StatusLook => looks[status] ?? { label: status, color: GREY }

export function requestStatusBadge(status: string) {
  return <ColorTag {...lookOf(status)} />
}

/** How the card of such a request is drawn. */
export function requestCard(status: string) {
  const { color, isOutlined } = lookOf(status)
  return { accentColor: color, isOutlined, trailing: requestStatusBadge(status) }
}
