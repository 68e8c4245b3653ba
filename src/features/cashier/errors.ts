/** A failure as the payment dialog and the transaction history tell it. Elsewhere it is its plain text form. */
export const plainErrorText = (error: unknown): string => String(error).replaceAll('Exception: ', '')
