export type SoundKind = 'success' | 'error' | 'already_scanned'

/** A tone that can be chosen. One id in two lists is the same tone. */
export interface SoundOption {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly assetPath: string
  readonly category: SoundKind
}

/** The first of each list is its default. */
const catalogue: Readonly<Record<SoundKind, readonly SoundOption[]>> = {
  success: options('success', [
    ['chime_celesta', 'Chime Celesta Elegan (Bawaan)', 'Arpeggio nada kristal lembut dan mewah'],
    ['soft_chime', 'Chime Lembut Ganda', 'Nada halus naik yang ramah di telinga'],
    ['notification', 'Notifikasi Arpeggio', 'Chime arpeggio elegan informatif'],
    ['success', 'Harmoni Ceria Klasik', 'Chime nada ganda standar sukses'],
    ['bell_ding', 'Lonceng (Bell Ding)', 'Dentingan lonceng kristal bernada tinggi'],
    ['beep_double', 'Beep Kasir Digital', 'Dua nada beep scanner cepat dan tegas'],
    ['marimba', 'Marimba Positif', 'Arpeggio akor kayu marimba hangat'],
  ]),
  error: options('error', [
    ['error', 'Nada Rendah (Bawaan)', 'Buzz nada rendah konfirmasi gagal'],
    ['warning_buzz', 'Buzzer Dering Peringatan', 'Dua hentakan buzz frekuensi rendah'],
    ['low_horn', 'Klakson Turun (Low Horn)', 'Nada meluncur turun penanda error'],
    ['alert_beep', 'Alert Beep Tajam', 'Nada peringatan ganda cepat bernada tinggi'],
  ]),
  already_scanned: options('already_scanned', [
    ['notification', 'Notifikasi Arpeggio (Bawaan)', 'Chime arpeggio elegan informatif'],
    ['ding_dong', 'Ding-Dong Dua Nada', 'Lonceng dua nada klasik penanda info'],
    ['soft_chime', 'Chime Lembut Ganda', 'Nada halus naik yang ramah di telinga'],
    ['double_warning', 'Double Beep Perhatian', 'Dua beep santun penanda sudah absen'],
  ]),
}

function options(category: SoundKind, rows: [id: string, title: string, description: string][]) {
  return rows.map(([id, title, description]) => ({
    id,
    title,
    description,
    assetPath: soundPath(id),
    category,
  }))
}

export function soundPath(id: string): string {
  return `sounds/${id}.wav`
}

export function soundOptionsFor(category: string): readonly SoundOption[] {
  return catalogue[category === 'success' || category === 'error' ? category : 'already_scanned']
}

/** The tone with this id; the kind's default when a later version no longer has it. */
export function resolveSoundOption(category: string, id: string): SoundOption {
  const list = soundOptionsFor(category)
  return list.find(each => each.id === id) ?? (list[0] as SoundOption)
}
