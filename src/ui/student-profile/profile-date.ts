import { formatDateShortId, formatDateTimeWib } from '@/core/time'

/** With a clock time only where the school names one; what is no date stays as it is. */
export const profileDate = (text: string | null): string =>
  text?.includes(':') ? formatDateTimeWib(text) : formatDateShortId(text)
