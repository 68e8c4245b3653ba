export { type Choice, ChoiceSheet } from './ChoiceSheet'
