export { buildDetailRow } from './detail-row'
