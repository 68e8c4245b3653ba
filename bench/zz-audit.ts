import { createLocalDatabase, SantriModel } from '@/core/database'
async function run() {
  const out: string[] = []
  const db = createLocalDatabase('zz' + Date.now()); await db.open()
  const t = async (n: string, w: () => Promise<unknown>) => { const s = performance.now(); await w(); out.push(n + ' ' + (performance.now() - s).toFixed(0)) }
  const make = () => Array.from({ length: 5000 }, (_, i) => SantriModel.create({ serverId: 'siswa-' + i, noInduk: '24' + i, nama: 'Ahmad Fauzan ' + i, kelas: 'VII A', kamar: 'Al-Fatih 3', status: 'aktif', alamat: 'Dusun Krajan, Sleman', rfidUid: '1446' + i, fotoUrl: '/photos/' + i, kelasMadin: 'Madin 3', jenisKelamin: 'Laki-laki', namaOrangTua: 'Bambang', faceModelVersion: 'mobilefacenet-192d', faceEnrolledAt: new Date(), faceSampleCount: 3, faceEmbedding: JSON.stringify(Array.from({ length: 192 }, () => Math.random() * 0.2 - 0.1)) }))
  const rows = make()
  await t('put', () => db.santriCollection.putAll(rows))
  for (let i = 0; i < 3; i++) {
    await t('all', () => db.santriCollection.all())
    const q = db.santriCollection.find() as any
    if (q.brief) await t('brief', () => q.brief().all())
  }
  const all = await db.santriCollection.all()
  await t('renew', () => db.write([db.santriCollection], async () => { await db.santriCollection.clear(); await db.santriCollection.putAll(all.map(({ id: _, ...r }) => r as any)) }))
  await t('update', async () => db.santriCollection.putAll(await db.santriCollection.all()))
  return out.join('  ')
}
Object.assign(window, { zz: run })
