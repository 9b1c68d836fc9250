import type { ChildProcess } from 'node:child_process'
import { writeFileSync } from 'node:fs'

/** Has Linux end this program where memory runs out. Else it takes the largest, which may be the school's server. */
export function endFirst({ pid }: ChildProcess): void {
  if (process.platform !== 'linux' || !pid) return
  try {
    writeFileSync(`/proc/${pid}/oom_score_adj`, '1000')
  } catch {
    // It has ended already, or the system keeps this to itself.
  }
}
