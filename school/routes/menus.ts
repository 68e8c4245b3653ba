/*
 * Serves the mobile menu of the role in the query, or else of the session's role. Either must be
 * among the account's assignments, otherwise the answer is 403.
 */
import { Hono } from 'hono'
import { menusFor } from '../data/menus'
import { Refusal } from '../fields'
import type { Routes, SchoolEnv } from '../http'

export const menus: Routes = () =>
  new Hono<SchoolEnv>().get('/sync/mobile-menu', c => {
    const { account, role } = c.get('session')
    const wanted = c.req.query('role') ?? role
    if (!account.assignments.some(assignment => assignment.role === wanted))
      throw new Refusal(403, 'Anda tidak memiliki peran tersebut.')
    return c.json(menusFor(wanted))
  })
