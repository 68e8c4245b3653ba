import { asJsonMap, type JsonMap, textOr } from '@/core/json'
import { formatDateShortId } from '@/core/time'
import { money, type PortalEntry, type PortalRow, portalNumber, portalRow } from './rows'

export function personalSummary(data: JsonMap): PortalRow[] {
  const kpi = asJsonMap(data.kpi)
  const whereabouts =
    kpi.sedangPulang === true ? 'Izin Pulang' : kpi.sedangKeluar === true ? 'Izin Keluar' : 'Di Pesantren'
  return [
    portalRow('Saldo Tabungan', money(kpi.saldoTabungan)),
    portalRow('Sisa Tagihan', money(kpi.totalSisaTagihan)),
    portalRow('Kehadiran', `${portalNumber(kpi.persentaseKehadiran)}%`),
    portalRow('Kondisi Fisik', kpi.sedangSakit === true ? 'Dalam Perawatan' : 'Sehat Walafiat'),
    portalRow('Keberadaan', whereabouts),
  ]
}

export function personalEntries(data: JsonMap): PortalEntry[] {
  const profile = asJsonMap(data.profil)
  const row = (label: string, key: string, fallback?: string) => portalRow(label, profile[key], fallback)
  const getsAid = profile.is_penerima_bansos === true
  const birth = `${textOr(profile.tempat_lahir)}, ${formatDateShortId(profile.tanggal_lahir)}`
  return [
    {
      title: 'Biodata Santri',
      status: textOr(profile.status, ''),
      rows: [
        row('Nama Lengkap', 'nama_lengkap'),
        row('Nomor Induk (NIS)', 'nis'),
        row('NIS Pesantren', 'nis_pesantren'),
        row('NISN', 'nisn', 'Belum diisi'),
        row('No. Akta Lahir', 'no_akta_lahir', 'Belum diisi'),
        row('Jenis Kelamin', 'jenis_kelamin'),
        row('NIK Santri', 'nik'),
        portalRow('Urutan Anak', birthOrder(profile)),
        row('Jabatan Pengurus', 'jabatan_pengurus', 'Bukan Pengurus / Siswa Biasa'),
        portalRow('Tempat, Tanggal Lahir', birth),
        portalRow('Tanggal Masuk', formatDateShortId(profile.tanggal_masuk)),
        row('Status Mukim', 'status_mukim'),
        row('Kartu RFID Cashless', 'rfid_uid'),
      ],
    },
    {
      title: 'Pendidikan & Domisili Asrama',
      rows: [
        row('Lembaga Pendidikan', 'lembaga'),
        row('Jenjang', 'jenjang'),
        row('Kelas Saat Ini', 'kelas'),
        row('Gedung Asrama', 'asrama'),
        row('Nama Kamar', 'kamar'),
        row('Alamat Asal', 'alamat_lengkap'),
      ],
    },
    {
      title: 'Orang Tua & Wali',
      rows: [
        row('Ayah Kandung', 'nama_ayah'),
        row('No. HP Ayah', 'no_hp_ayah'),
        row('Ibu Kandung', 'nama_ibu'),
        row('No. HP Ibu', 'no_hp_ibu'),
        row(`Wali Santri (${textOr(profile.hubungan_wali, 'Orang Tua')})`, 'nama_wali'),
        row('No. HP Wali', 'no_hp_wali'),
      ],
    },
    {
      title: 'Bantuan Sosial Pemerintah',
      status: getsAid ? 'Penerima' : 'Bukan Penerima',
      rows: getsAid
        ? [row('No. KIP / PIP', 'no_kip'), row('No. PKH', 'no_pkh'), row('No. KKS', 'no_kks')]
        : [],
    },
    {
      title: 'Alamat Tempat Tinggal',
      rows: [
        row('Dusun / RT / RW', 'alamat_dusun'),
        row('Desa / Kelurahan', 'alamat_desa'),
        row('Kecamatan', 'alamat_kecamatan'),
        row('Kabupaten / Kota', 'alamat_kabupaten'),
        row('Provinsi', 'alamat_provinsi'),
      ],
    },
  ]
}

function birthOrder({ anak_ke, jumlah_saudara }: JsonMap): string {
  if (!textOr(anak_ke, '')) return 'Belum diisi'
  const siblings = textOr(jumlah_saudara, '')
  return `Anak ke-${textOr(anak_ke)}${siblings && ` dari ${siblings} bersaudara`}`
}
