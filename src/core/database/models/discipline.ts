import { date, flag, integer, model, orNull, type RecordOf, text } from './model'

/** A rule whose breach is recorded as a violation. */
export const ViolationRuleModel = model('ViolationRuleModel', {
  fields: { serverId: text, ruleName: text, points: integer, sanctionDesc: text, categoryId: orNull(text) },
  key: 'serverId',
})
export type ViolationRuleModel = RecordOf<typeof ViolationRuleModel>

/** A student's violation, with the rule and the student's room as they were at that moment. */
export const PelanggaranModel = model('PelanggaranModel', {
  fields: {
    localId: text,
    userId: text,
    studentId: text,
    studentName: text,
    studentKamar: text,
    ruleId: text,
    ruleName: text,
    points: integer,
    sanctionDesc: text,
    /** "belum" until the sanction has been carried out. */
    sanctionStatus: text,
    /** A JSON array of one to three data URLs. */
    buktiFoto: orNull(text),
    timestamp: date,
    createdAt: date,
    synced: flag,
  },
  key: 'localId',
  indexes: ['timestamp'],
  sentFlag: 'synced',
  keptUntilSent: 'buktiFoto',
})
export type PelanggaranModel = RecordOf<typeof PelanggaranModel>
