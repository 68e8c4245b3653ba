export { ColorTag, HighlightedText, InfoChip } from './labels'
export { PortalMessage, PortalSectionTile } from './portal'
export { NfcReaderPulse, UsbReaderPulse } from './reader-pulses'
export { SettingsSectionCard } from './SettingsSectionCard'
