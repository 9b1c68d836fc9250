import { type ChildProcess, fork } from 'node:child_process'
import { endFirst } from './endFirst.ts'
import type { TaskAnswer, TaskRequest } from './worker.ts'

/** Tells the workers' program that it runs as a process. */
export const AS_PROCESS = '--as-process'

/** Milliseconds that a process waits for another task. */
const LONGEST_REST = 60_000

/** Those without a task. */
const resting = new Set<TaskProcess>()

/**
 * Runs a task in a process of its own. That can be ended anywhere, while a thread would go on for as long as a library of
 * machine code is at work in it. A task that is ended, or that ends its process, fails with an `AbortError`.
 */
export async function inProcess(program: URL, request: TaskRequest, ...signals: AbortSignal[]): Promise<TaskAnswer> {
  const [rested] = resting
  const one = rested ?? new TaskProcess(program)
  resting.delete(one)
  const answer = await one.run(request, signals)
  resting.add(one)
  return answer
}

class TaskProcess {
  private readonly child: ChildProcess
  private task: { resolve: (answer: TaskAnswer) => void; reject: (error: Error) => void } | undefined
  private rest: NodeJS.Timeout | undefined

  constructor(program: URL) {
    this.child = fork(program, [AS_PROCESS], { serialization: 'advanced' })
    endFirst(this.child)
    this.child.on('message', (answer) => this.task?.resolve(answer as TaskAnswer))
    this.child.on('error', (error) => this.task?.reject(error))
    this.child.on('exit', () => {
      resting.delete(this)
      this.task?.reject(new DOMException('The task was ended', 'AbortError'))
    })
  }

  async run(request: TaskRequest, signals: readonly AbortSignal[]): Promise<TaskAnswer> {
    clearTimeout(this.rest)
    this.child.ref()
    this.child.channel?.ref()
    for (const signal of signals) signal.addEventListener('abort', this.end)
    // Nobody else would end it in the middle of its work.
    process.on('exit', this.end)
    try {
      return await new Promise<TaskAnswer>((resolve, reject) => {
        this.task = { resolve, reject }
        this.child.send(request)
      })
    } finally {
      this.task = undefined
      process.off('exit', this.end)
      for (const signal of signals) signal.removeEventListener('abort', this.end)
      this.child.unref()
      this.child.channel?.unref()
      this.rest = setTimeout(this.end, LONGEST_REST).unref()
    }
  }

  private readonly end = (): void => {
    resting.delete(this)
    this.child.kill('SIGKILL')
  }
}
