export { CardReaders } from './card-readers'
export {
  type CardSource,
  cardUidCandidates,
  hasHexLetter,
  hexUidToDecimal,
  isDecimalDigits,
  nfcCardNumber,
  normalizeCardUid,
} from './rfid-utils'
