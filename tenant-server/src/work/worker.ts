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

/** Beside a task that never lets this thread go, and that nobody ends once the server was killed. */
const WATCH = `setInterval(() => {
  try {
    process.kill(${process.ppid}, 0)
  } catch {
    process.kill(process.pid, 'SIGKILL')
  }
}, 1000)`

if (process.argv.includes(AS_PROCESS)) {
  new Worker(WATCH, { eval: true }).unref()
  process.on('message', async (request) => process.send!(await runTask(request as TaskRequest)))
  process.on('disconnect', () => process.exit())
}
