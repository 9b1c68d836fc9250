import { types } from 'node:util'
import { Worker } from 'node:worker_threads'
import { Refusal } from '../http/refusal.ts'
import { AS_PROCESS } from './inProcess.ts'
import { TASKS, type TaskName } from './tasks.ts'

export interface TaskRequest {
  name: TaskName
  values: unknown[]
}

/** An error loses its class between threads, so a refusal travels as an answer. */
export type TaskAnswer = { result: unknown } | { refused: Pick<Refusal, 'status' | 'keys'> }

/** The program of a worker thread, or of a process. */
export default async function runTask({ name, values }: TaskRequest): Promise<TaskAnswer> {
  try {
    return { result: await Reflect.apply(await TASKS[name](), undefined, values) }
  } catch (error) {
    if (error instanceof Refusal) return { refused: { status: error.status, keys: error.keys } }
    // The database's own kind of error would arrive without its text.
    throw types.isNativeError(error) ? error : new Error(String(error))
  }
}

/** In bytes. The longest honest document and the largest photo take half of it. */
const MOST_MEMORY = 2 * 1024 ** 3

/** Beside a task that never lets this thread go. It ends with the server, and before it has taken all memory. */
const WATCH = `setInterval(() => {
  try {
    process.kill(${process.ppid}, 0)
    if (process.memoryUsage.rss() < ${MOST_MEMORY}) return
  } catch {}
  process.kill(process.pid, 'SIGKILL')
}, 100)`

if (process.argv.includes(AS_PROCESS)) {
  new Worker(WATCH, { eval: true }).unref()
  process.on('message', async (request) => process.send!(await runTask(request as TaskRequest)))
  process.on('disconnect', () => process.exit())
}
