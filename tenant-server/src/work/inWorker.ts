import type { Piscina } from 'piscina'
import { Refusal } from '../http/refusal.ts'
import { EndlessApart } from './EndlessApart.ts'
import { inProcess } from './inProcess.ts'
import { ownTurn } from './learnersTurn.ts'
import { Turns } from './Turns.ts'
import type { Task, TaskName } from './tasks.ts'
import type { TaskAnswer, TaskRequest } from './worker.ts'
import { requireWaiting } from './workTogether.ts'

const THREADS = 3
/** What somebody has just written or drawn waits for these. It has a thread also while a class opens a long document. */
const QUICK: readonly TaskName[] = ['cleanRichTexts', 'packText', 'readAnswerBody', 'readSubmission', 'unpackRecord']
/** Readers leaf on, and leave these behind. */
const LOOKED_AT: readonly TaskName[] = ['drawPdfPage', 'shrinkPicture']
/** A task that goes beyond one of these fails, and its thread is replaced. */
const LIMITS = { time: 120_000, megabytes: 1024 }
/**
 * What a reader waits for. A few kilobytes may take hours, or all memory, in a library that no thread can be stopped in, and a
 * thread that has no memory left for one long list ends the server.
 */
const IN_PROCESS: Partial<Record<TaskName, number>> = {
  copyPlainText: 120_000,
  copyWithoutLinks: 120_000,
  drawPdfPage: 20_000,
  measurePdf: 20_000,
  shrinkPicture: 30_000,
}

/** Tests run the server from its sources, which a thread can't read by itself. */
const PROGRAM = import.meta.url.endsWith('.ts') ? '../../../scripts/source-worker.mjs' : '../tenant-server/worker.js'

/** Time in the queue doesn't count against a task. */
const turns = {
  /** However much learners send, one more thread is left to staff. */
  quick: new Turns(THREADS + 1, { ofLearners: THREADS }),
  /** Only one of learners' runs at a time, so that a few students can't hold up what their teachers open. */
  slow: new Turns(THREADS - 1, { ofEach: 1, ofLearners: 1 }),
  /** A class's photos don't wait for documents. */
  pictures: new Turns(2, { ofEach: 1, ofLearners: 1 }),
}
/** Few pages of documents take as long, and no photos. */
const apart = new EndlessApart(5000)
let pool: Promise<Piscina<TaskRequest, TaskAnswer>> | undefined

/** Runs one of the `TASKS` in another thread. That is for all work that would hold the server for more than 50 ms. */
export async function inWorker<Name extends TaskName>(
  name: Name,
  ...values: Parameters<Task<Name>>
): Promise<Awaited<ReturnType<Task<Name>>>> {
  const program = new URL(PROGRAM, import.meta.url)
  const processTime = IN_PROCESS[name]
  const isLookedAt = LOOKED_AT.includes(name)
  const run = async (...stop: AbortSignal[]) => {
    if (isLookedAt) requireWaiting()
    if (processTime) return inProcess(program, { name, values }, AbortSignal.timeout(processTime), ...stop)
    pool ??= openPool(program)
    return (await pool).run({ name, values }, { signal: AbortSignal.timeout(LIMITS.time) })
  }
  const line = name === 'shrinkPicture' ? 'pictures' : QUICK.includes(name) ? 'quick' : 'slow'
  const answer = await (processTime ? apart.take(turns[line], run, isLookedAt) : turns[line].take(() => run()))
  // What follows is done on the server's one thread again.
  await ownTurn()
  if ('refused' in answer) throw new Refusal(answer.refused.status, answer.refused.keys)
  // The thread has run the task of this very name.
  return answer.result as Awaited<ReturnType<Task<Name>>>
}

async function openPool(program: URL) {
  const { Piscina } = await import('piscina')
  const threads = new Piscina<TaskRequest, TaskAnswer>({
    filename: program.href,
    minThreads: 0,
    maxThreads: THREADS + 1,
    idleTimeout: 60_000,
    resourceLimits: { maxOldGenerationSizeMb: LIMITS.megabytes },
  })
  // A thread that fails between two tasks is replaced; unheard, its error would end the server.
  return threads.on('error', (error) => console.error('A worker thread has failed:', error))
}
