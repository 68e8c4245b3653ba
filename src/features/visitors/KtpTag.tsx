import { ColorTag } from '@/ui/pieces'

/** The parents' colours, wherever their cards are shown. */
export const parentColours = { ayah: '#1565C0', ibu: '#7B1FA2' }

/** Whose identity card it was. */
export const KtpTag = ({ jenisRfid }: { jenisRfid: string }) => (
  <ColorTag
    label={`KTP ${jenisRfid.toUpperCase()}`}
    color={jenisRfid === 'ayah' ? parentColours.ayah : parentColours.ibu}
  />
)
