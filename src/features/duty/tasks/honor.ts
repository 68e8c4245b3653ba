import { rupiahCurrencyFormat } from '@/core/numbers'

export const honorText = rupiahCurrencyFormat('Rp')
