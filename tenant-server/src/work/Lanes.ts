import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'

/** One task of the staff and one of learners at a time: whatever many of these send, no teacher waits for it. */
export class Lanes {
  private readonly staff = new Turns(1)
  private readonly learners = new Turns(1)

  take<Result>(task: () => Promise<Result>, person = workingFor.getStore()?.name): Promise<Result> {
    const isLearner = workingFor.getStore()?.isStaff === false
    return (isLearner ? this.learners : this.staff).take(task, person)
  }
}
