import { spendOnWork } from '../../http/DailyAllowance.ts'
import type { SessionCall } from './records.ts'

/** What is stored of one learner's answers in a day has the same bound as a student's other work. A guest's place counts it. */
export function spendAsLearner({ db, now }: Pick<SessionCall, 'db' | 'now'>, place: string, bytes: number): void {
  spendOnWork({ db, user: { id: place, type: 'STUDENT' }, now }, bytes)
}
