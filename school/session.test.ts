import { expect, test } from 'vitest'
import { createSchool } from './index'
import { call, signIn, visitor } from './testing'

const refresh = (app: Parameters<typeof call>[0], refreshToken: string) =>
  call(app, 'POST', '/auth/refresh', { refreshToken })

test('only the right password opens the school, and every address but a few asks for a token', async () => {
  const { app } = createSchool({ students: 5 })
  expect((await signIn(app, 'guru', 'salah')).status).toBe(401)
  expect((await call(app, 'GET', '/auth/me')).status).toBe(401)
  const { body } = await signIn(app, 'guru')
  expect((await call(app, 'GET', '/auth/me', undefined, body.token)).body.user).toMatchObject({
    id: 'user-guru',
    role: 'guru',
  })
  expect((await call(app, 'GET', '/auth/me', undefined, body.refreshToken)).status).toBe(401)
})

test('a refresh token is good until its successor was used, so a lost answer signs nobody out', async () => {
  const { app } = createSchool({ students: 5 })
  const first = (await signIn(app, 'guru')).body
  await call(app, 'POST', '/school/faults', { path: 'auth/refresh', kind: 'lost' })
  await expect(refresh(app, first.refreshToken)).rejects.toThrow('lost')

  const second = await refresh(app, first.refreshToken)
  expect(second.status).toBe(200)
  expect((await call(app, 'GET', '/auth/me', undefined, second.body.accessToken)).status).toBe(200)
  expect((await refresh(app, first.refreshToken)).status).toBe(401)

  await call(app, 'POST', '/auth/logout', {}, second.body.accessToken)
  expect((await call(app, 'GET', '/auth/me', undefined, second.body.accessToken)).status).toBe(401)
  expect((await refresh(app, second.body.refreshToken)).status).toBe(401)
})

test('a changed password leaves only the session in which it was changed', async () => {
  const { app } = createSchool({ students: 5 })
  const [lost, own] = [(await signIn(app, 'wali')).body, (await signIn(app, 'wali')).body]
  const me = async ({ token }: { token: string }) =>
    (await call(app, 'GET', '/auth/me', undefined, token)).status
  const change = (currentPassword: string, newPassword: string, token: string) =>
    call(app, 'PATCH', '/auth/change-password', { currentPassword, newPassword }, token)

  expect((await change('salah', 'yang-baru-1', own.token)).status).toBe(422)
  expect([await me(lost), await me(own)]).toEqual([200, 200])
  expect((await change('demo-selvagra', 'yang-baru-1', own.token)).status).toBe(200)
  expect([await me(lost), await me(own)]).toEqual([401, 200])
  expect((await refresh(app, lost.refreshToken)).status).toBe(401)

  const next = (await signIn(app, 'wali', 'yang-baru-1')).body
  expect((await change('yang-baru-1', 'yang-baru-2', next.token)).status).toBe(200)
  expect([await me(own), await me(next)]).toEqual([401, 200])
  expect((await refresh(app, next.refreshToken)).status).toBe(200)
})

test('tokens expire by the school’s clock, and their lifetime can be changed', async () => {
  const { app } = createSchool({ students: 5, now: new Date('2020-01-01T00:00:00Z') })
  expect((await (await visitor(app, 'guru'))('GET', '/auth/me')).status).toBe(200)
  await call(app, 'POST', '/school/tokens', { seconds: -1 })
  expect((await (await visitor(app, 'guru'))('GET', '/auth/me')).status).toBe(401)
})

test('a role opens its own addresses only, and a switch needs a role that the person holds', async () => {
  const { app } = createSchool({ students: 5 })
  const both = await visitor(app, 'rangkap')
  expect((await both('POST', '/screen-time', {})).status).toBe(403)
  expect((await both('POST', '/auth/switch-role', { role: 'admin' })).status).toBe(403)
  const { token } = (await both('POST', '/auth/switch-role', { role: 'Wali Santri' })).body
  const children = (await call(app, 'GET', '/portal-santri', undefined, token)).body.daftarAnak
  expect(children).toMatchObject([{ id: 'siswa-3' }])
  expect((await call(app, 'GET', '/portal-santri?siswa_id=siswa-1', undefined, token)).status).toBe(403)
})

test('a guardian activates the account with the code and signs in with the phone number', async () => {
  const { app } = createSchool({ students: 5 })
  const phone = '081234567890'
  const create = (otpToken: unknown, newPassword: string) =>
    call(app, 'POST', '/auth/create-password', { phone, otpToken, newPassword })

  expect((await call(app, 'POST', '/auth/verify-otp', { phone, otpCode: '123456' })).status).toBe(400)
  await call(app, 'POST', '/auth/request-activation', { phone })
  expect((await call(app, 'POST', '/auth/verify-otp', { phone, otpCode: '000000' })).status).toBe(400)
  const { token } = (await call(app, 'POST', '/auth/verify-otp', { phone, otpCode: '123456' })).body
  expect((await create(undefined, 'rahasia123')).status).toBe(403)
  expect((await create(token, 'pendek')).body.message).toHaveLength(2)
  expect((await create(token, 'rahasia123')).status).toBe(200)
  expect((await signIn(app, phone, 'rahasia123')).status).toBe(200)
})
