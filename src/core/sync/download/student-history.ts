import { PenerimaBeasiswaModel, PrestasiModel, RiwayatJabatanModel } from '@/core/database'
import { lenientInt } from '@/core/numbers'
import type { ServerRecord } from './server-record'

export function readPrestasi(from: ServerRecord, now: Date): PrestasiModel {
  return PrestasiModel.whole({
    serverId: from.id('id'),
    santriServerId: from.id('santriId'),
    jenisPrestasi: from.text('jenisPrestasi') ?? '',
    namaPrestasi: from.text('namaPrestasi') ?? '',
    tingkat: from.text('tingkat') ?? '',
    penyelenggara: from.text('penyelenggara') ?? '',
    tanggalPrestasi: from.text('tanggalPrestasi') ?? '',
    tahunAjaran: from.text('tahunAjaran') ?? '',
    kategoriJuara: from.text('kategoriJuara') ?? '',
    deskripsi: from.text('deskripsi'),
    buktiFoto: from.text('buktiFoto'),
    createdAt: from.date('createdAt') ?? now,
  })
}

export function readRiwayatJabatan(from: ServerRecord): RiwayatJabatanModel {
  return RiwayatJabatanModel.whole({
    serverId: from.id('id'),
    santriServerId: from.id('santriId'),
    jabatan: from.text('jabatan') ?? '',
    periode: from.text('periode') ?? '',
    tanggalMulai: from.text('tanggalMulai'),
    tanggalSelesai: from.text('tanggalSelesai'),
    keterangan: from.text('keterangan'),
  })
}

export function readBeasiswa(from: ServerRecord, now: Date): PenerimaBeasiswaModel {
  return PenerimaBeasiswaModel.whole({
    serverId: from.id('id'),
    santriServerId: from.id('siswaId', 'santriServerId'),
    beasiswaId: from.id('beasiswaId'),
    namaBeasiswa: from.form('namaBeasiswa') ?? '',
    penyelenggara: from.form('penyelenggara') ?? '',
    nominalPotongan: lenientInt(from.value('nominalPotongan')),
    tipePotongan: from.form('tipePotongan') ?? 'Rupiah',
    tahunAjaran: from.form('tahunAjaran') ?? '',
    semester: from.form('semester') ?? 'Ganjil',
    tanggalMulai: from.form('tanggalMulai'),
    tanggalSelesai: from.form('tanggalSelesai'),
    status: from.form('status') ?? 'Aktif',
    keterangan: from.form('keterangan'),
    createdAt: from.date('createdAt') ?? now,
  })
}
