/*
 * Runs the till: it lists merchants, opens and closes cashier shifts, checks cards and takes
 * payments from students' savings. Every request reaches a merchant only through the session's own
 * list of merchants. A payment needs that merchant's open shift and then updates four things
 * together: the sales list, the shift's takings, the merchant's balance and the savings movements.
 * Balances aren't stored per student but read from the newest movement. Merchants, shifts and
 * sales live in memory and are created along with the routes.
 */
import { Hono } from 'hono'
import { readInstant } from '@/core/time'
import { cardPin, createMerchants, isCardBlocked, type Merchant } from '../data/merchants'
import { canteenPurchase } from '../data/money'
import type { Student } from '../data/students'
import { Refusal, textOf } from '../fields'
import { allow, fieldsOf, hasRole, notFound, type Routes, type SchoolEnv } from '../http'
import type { School } from '../school'
import type { Session } from '../sessions'
import { wibDate } from '../time'

interface Shift {
  id: string
  merchantId: string
  cashierName: string
  openingCash: number
  /**
   * Starts at 0 and grows with each payment; the opening cash isn't included.
   */
  salesAmount: number
  /**
   * Null means that the shift is still open, so a shift closed with 0 in the till still counts as
   * closed.
   */
  closingCash: number | null
}

interface Sale {
  merchant: Merchant
  /**
   * Null for purchases read from the savings history, which belong to no shift.
   */
  shiftId: string | null
  student: Student
  amount: number
  description: string
  number: string
  time: string
}

export const cashier: Routes = school => {
  const merchants = createMerchants()
  const shifts: Shift[] = []
  // Read once, before any payment. Later payments add themselves both here and to the movements,
  // so reading the movements again would count them twice.
  const sales = pastSales(school, merchants)

  // An admin reaches every merchant; any other user reaches only those that list the account among
  // their cashiers.
  const merchantsOf = (session: Session) =>
    merchants.filter(({ cashiers }) => hasRole(session, ['admin']) || cashiers.includes(session.account.id))
  // A merchant outside the user's reach gives the same 404 as one that doesn't exist.
  const merchantFor = (session: Session, id: unknown) => {
    const merchant = merchantsOf(session).find(each => each.id === id)
    if (!merchant) throw notFound('Merchant')
    return merchant
  }
  // Opening a shift is refused while another is open, so a merchant has at most one match here.
  const openShiftOf = (merchantId: unknown) =>
    shifts.find(shift => shift.merchantId === merchantId && shift.closingCash === null)
  const holderOf = (card: unknown) => school.students.find(student => student.card === card)

  // Hono runs handlers in the order of registration, so these guards must stay above the routes
  // they protect.
  const staff = allow('kasir', 'admin', 'pengurus')
  return new Hono<SchoolEnv>()
    .use('/merchants/*', staff)
    .use('/merchant-shifts/*', staff)
    .use('/pos/*', staff)

    .get('/merchants', c => c.json(merchantsOf(c.get('session')).map(merchantItem)))
    .get('/merchants/:id', c => c.json(merchantItem(merchantFor(c.get('session'), c.req.param('id')))))
    .get('/merchants/:id/transactions', c => {
      const merchant = merchantFor(c.get('session'), c.req.param('id'))
      return c.json(sales.filter(sale => sale.merchant === merchant).map(saleItem))
    })

    .get('/merchant-shifts/active/:merchantId', c =>
      c.json(openShiftOf(merchantFor(c.get('session'), c.req.param('merchantId')).id) ?? {}),
    )
    .post('/merchant-shifts/open', async c => {
      const { merchantId, cashierName, openingCash } = await fieldsOf(c)
      const { id } = merchantFor(c.get('session'), merchantId)
      if (openShiftOf(id)) throw new Refusal(409, 'Merchant ini masih memiliki shift yang terbuka.')
      if (!textOf(cashierName).trim()) throw new Refusal(422, ['cashierName wajib diisi.'])
      // Numbering by length gives unique ids only because shifts are never removed from the list,
      // not even when closed.
      const shift: Shift = {
        id: `shift-${shifts.length + 1}`,
        merchantId: id,
        cashierName: textOf(cashierName),
        openingCash: cashOf(openingCash),
        salesAmount: 0,
        closingCash: null,
      }
      shifts.push(shift)
      return c.json(shift, 201)
    })
    .post('/merchant-shifts/:id/close', async c => {
      const shift = shifts.find(({ id }) => id === c.req.param('id'))
      if (!shift) throw notFound('Shift')
      // Called only for its refusal: it throws when the shift belongs to a merchant the user can't
      // reach.
      merchantFor(c.get('session'), shift.merchantId)
      if (shift.closingCash !== null) throw new Refusal(409, 'Shift ini sudah ditutup.')
      // cashOf throws before the assignment, so a bad amount leaves the shift open.
      shift.closingCash = cashOf((await fieldsOf(c)).closingCash)
      return c.json(shift)
    })

    .post('/pos/verify-rfid', async c => {
      const { rfidUid, merchantId } = await fieldsOf(c)
      merchantFor(c.get('session'), merchantId)
      const student = holderOf(rfidUid)
      if (!student) return c.json({ found: false, message: 'Kartu tidak terdaftar.' })
      return c.json({
        found: true,
        isBlocked: isCardBlocked(student),
        namaLengkap: student.name,
        nis: student.nis,
        currentBalance: balanceOf(school, student),
      })
    })
    .post('/pos/payment', async c => {
      const { rfidUid, pin, merchantId, amount, shiftId } = await fieldsOf(c)
      const merchant = merchantFor(c.get('session'), merchantId)
      // Refusals that the cashier should see go out with status 200 and success false; malformed
      // amounts are thrown as a 422 instead.
      const refuse = (message: string) => c.json({ success: false, message })
      const shift = openShiftOf(merchant.id)
      // The till must name the shift that is open now. One still holding the id of a closed shift
      // is refused even if a new shift has been opened since.
      if (!shift || shift.id !== shiftId) return refuse('Shift kasir sudah ditutup.')
      // Turns away 0, negative numbers, fractions such as 12.5 and amounts sent as text.
      if (!Number.isSafeInteger(amount) || Number(amount) <= 0) throw new Refusal(422, ['amount tidak sah.'])
      const student = holderOf(rfidUid)
      if (!student || isCardBlocked(student)) return refuse('Kartu tidak dapat dipakai.')
      if (pin !== cardPin) return refuse('PIN salah.')
      // The balance after the purchase: 20000 less 15000 leaves 5000, and spending all 20000
      // leaves 0, which is allowed. There must be no await between this reading and the new
      // movement below, or two payments could start from the same balance.
      const balance = balanceOf(school, student) - Number(amount)
      if (balance < 0) return refuse('Saldo tabungan tidak mencukupi.')

      const time = school.now()
      // The number joins the WIB date with a running count over all sales, past ones included, so
      // the count doesn't restart each day. With 41 sales on the list, the next one ends in 0042.
      const sale: Sale = {
        merchant,
        shiftId: shift.id,
        student,
        amount: Number(amount),
        description: `Belanja ${merchant.merchantName}`,
        number: `POS-${wibDate(time).replaceAll('-', '')}-${String(sales.length + 1).padStart(4, '0')}`,
        time: time.toISOString(),
      }
      // Added at the front, so the sales taken here are listed newest first.
      sales.unshift(sale)
      shift.salesAmount += sale.amount
      merchant.balance += sale.amount
      // The newest movement stands first, and its balance is the account's.
      school.files.mutasi.unshift({
        id: `mutasi-${sale.number}`,
        siswa_id: student.id,
        description: sale.description,
        credit: 0,
        debit: sale.amount,
        balance_after: balance,
        transaction_time: sale.time,
        transaction_number: sale.number,
      })
      return c.json({ success: true, transactionNumber: sale.number, balanceAfter: balance })
    })

    .get('/pos/transactions', c => {
      const own = merchantsOf(c.get('session'))
      const wanted = (c.req.query('search') ?? '').toLowerCase()
      const start = readInstant(c.req.query('startDate'))
      // The search text may occur in any of the four fields, in either case. A sale made exactly
      // at startDate is included, and without a start there is no lower limit.
      const found = sales.filter(
        ({ merchant, student, number, description, time }) =>
          own.includes(merchant) &&
          [number, description, student.name, student.nis].some(text =>
            text.toLowerCase().includes(wanted),
          ) &&
          (!start || new Date(time) >= start),
      )
      return c.json(found.map(saleItem))
    })
}

/**
 * Leaves out the account ids of the cashiers and passes on the rest.
 */
const merchantItem = ({ cashiers: _, ...merchant }: Merchant) => merchant

/**
 * Shapes a sale like a savings movement, with the amount as debit and a credit of 0. The student's
 * name is added to the description only here; the stored one stays without it.
 */
const saleItem = ({ merchant, shiftId, student, amount, description, number, time }: Sale) => ({
  transactionNumber: number,
  transactionTime: time,
  shiftId,
  description: `${description} - ${student.name}`,
  debit: amount,
  credit: 0,
  studentName: student.name,
  studentNis: student.nis,
  merchantName: merchant.merchantName,
  typeName: 'POS',
})

/**
 * Takes the first movement found for the student, so it is right only while newer movements stand
 * before older ones. A student without movements has 0.
 */
const balanceOf = ({ files }: School, { id }: Student) =>
  Number(files.mutasi.find(movement => movement.siswa_id === id)?.balance_after ?? 0)

/**
 * Accepts 0, for instance for an empty till, but no amount sent as text.
 */
function cashOf(value: unknown): number {
  if (typeof value !== 'number' || value < 0) throw new Refusal(422, ['Jumlah uang tidak sah.'])
  return value
}

/** Purchases from before the school's first day, read from the students' savings. */
const pastSales = ({ files, studentById }: School, [canteen]: Merchant[]): Sale[] =>
  files.mutasi.flatMap(movement => {
    const student = studentById(movement.siswa_id)
    // An empty list makes flatMap drop the movement. What remains are canteen purchases of known
    // students, all credited to the first merchant in the list.
    if (!student || !canteen || movement.description !== canteenPurchase) return []
    return {
      merchant: canteen,
      shiftId: null,
      student,
      amount: Number(movement.debit),
      description: String(movement.description),
      number: String(movement.transaction_number),
      time: String(movement.transaction_time),
    }
  })
