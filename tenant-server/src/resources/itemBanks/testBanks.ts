import type { Question } from '#assessment/model/Question.ts'
import type { Store } from '../../store/Store.ts'
import type { Ask } from '../../testServer.ts'

/** The demo's banks: the teacher's own, and the one that her colleague shares with her. */
export function demoBankIds(db: Store): { own: string; shared: string } {
  const idOf = (name: string) => db.value<string>('SELECT object_id FROM drive_entry WHERE name = ?', name)!
  return { own: idOf('Grade 5 questions'), shared: idOf('Shapes and angles') }
}

export async function findItems(ask: Ask, criteria: object = {}): Promise<Question[]> {
  return (await ask('POST /activity/findItemByCriteria', { pageSize: 100, ...criteria })).data as Question[]
}
