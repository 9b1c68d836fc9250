import { randomInt } from 'node:crypto'
import type { Store } from '../../store/Store.ts'

/** Without letters and digits that look alike on a board. */
const CODE_SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const CODE_LENGTH = 5

const USED = ['class', 'co_teacher_code', 'left_code', 'class_session']
  .map((table) => `SELECT 1 FROM ${table} WHERE code = ?`)
  .join(' UNION ALL ')

/** A code that no class, co-teacher or session has. */
export function newCode(db: Store): string {
  for (;;) {
    const code = drawCode(CODE_LENGTH)
    if (!db.one(USED, code, code, code, code)) return code
  }
}

export function drawCode(length: number): string {
  return Array.from({ length }, () => CODE_SIGNS[randomInt(CODE_SIGNS.length)]).join('')
}
