import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'

/** So many tasks of the staff and as many of learners at once: whatever these send, no teacher waits for it. */
export class Lanes {
  private readonly staff: Turns
  private readonly learners: Turns

  constructor(atOnce = 1) {
    this.staff = new Turns(atOnce)
    this.learners = new Turns(atOnce)
  }

  take<Result>(task: () => Promise<Result>): Promise<Result> {
    const person = workingFor.getStore()
    return (person?.isStaff === false ? this.learners : this.staff).take(task, person?.name)
  }
}
