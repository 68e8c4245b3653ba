/** A student's photos: the profile photo, one that looks straight ahead, and one that differs a little. */
export const slotNames = ['slot1', 'slot2', 'slot3'] as const
export type SlotName = (typeof slotNames)[number]
/** The profile photo comes from the school; the others are taken here. */
export type CameraSlot = Exclude<SlotName, 'slot1'>
export type SlotPhotos = Readonly<Partial<Record<SlotName, Blob>>>
