/*
 * Helpers for the tests of classes. Some read ids straight from the store; the others ask the
 * server through its routes, by way of dataOf, which turns any answer but 200 into an error.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import type { SectionRecord, StudentRecord } from '../../../contract/classes.ts'
import type { Store } from '../../store/Store.ts'
import type { Ask } from '../../testServer.ts'

export const DENIED = { status: 403, errorMsgKeys: ['error.access.denied'] }
export const TERM = { startDate: '09/01/2026', endDate: '07/31/2027' }

/**
 * The exclamation mark only quiets the type: a code that no class has isn't reported here.
 */
export const classIdOf = (db: Store, code: string) => db.value<string>('SELECT id FROM class WHERE code = ?', code)!

export const idOf = (db: Store, login: string) => db.value<string>('SELECT id FROM account WHERE login = ?', login)!

/** The data of an answer that has to succeed. */
export async function dataOf<Data>(...[ask, ...request]: [Ask, ...Parameters<Ask>]): Promise<Data> {
  const { status, data, errorMsgKeys } = await ask(...request)
  // Names the route and the error keys, so that a failed preparation isn't taken for a failed
  // expectation.
  if (status !== 200) throw new Error(`${request[0]}: ${errorMsgKeys}`)
  return data as Data
}

export function createClass(ask: Ask, title: string, type: 'STUDENT' | 'TEACHER' = 'STUDENT'): Promise<SectionRecord> {
  // The empty id makes saveClass create a class.
  return dataOf(ask, 'POST /class/saveClassDetails', { id: '', title, rosterType: { id: ROSTER_TYPES[type] }, ...TERM })
}

export const studentsOf = (ask: Ask, classId: string) =>
  dataOf<StudentRecord[]>(ask, `GET /section/${classId}/students`)

export const lastNamesOf = async (ask: Ask, classId: string) =>
  (await studentsOf(ask, classId)).map(({ lastName }) => lastName)
