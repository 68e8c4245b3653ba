export { type AmountLine, AmountLines } from './AmountLines'
export { buildDetailRow } from './detail-row'
