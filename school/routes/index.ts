import type { Routes } from '../http'
import { activation } from './activation'
import { activities } from './activities'
import { attendance } from './attendance'
import { auth } from './auth'
import { cashier } from './cashier'
import { dashboard } from './dashboard'
import { enrolment } from './enrolment'
import { excuses } from './excuses'
import { faces } from './faces'
import { guests } from './guests'
import { letters } from './letters'
import { menus } from './menus'
import { monitoring } from './monitoring'
import { notifications } from './notifications'
import { ota } from './ota'
import { payroll } from './payroll'
import { permits } from './permits'
import { photos } from './photos'
import { portal } from './portal'
import { reports } from './reports'
import { shifts } from './shifts'
import { studentProfiles } from './student-profiles'
import { sync } from './sync'
import { visitors } from './visitors'
import { withdrawals } from './withdrawals'

/** Every feature joins the school with a line here. */
export const features: Routes[] = [
  activation,
  activities,
  attendance,
  auth,
  cashier,
  dashboard,
  enrolment,
  excuses,
  faces,
  guests,
  letters,
  menus,
  monitoring,
  notifications,
  ota,
  payroll,
  permits,
  photos,
  portal,
  reports,
  studentProfiles,
  shifts,
  sync,
  withdrawals,
  visitors,
]
