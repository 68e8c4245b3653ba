export {
  type CardSource,
  cardUidCandidates,
  hasHexLetter,
  hexUidToDecimal,
  isDecimalDigits,
  nfcCardNumber,
  normalizeCardUid,
} from './rfid-utils'
