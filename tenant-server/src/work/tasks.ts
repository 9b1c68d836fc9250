/** What `inWorker` can run, each loaded when it is first asked for. Arguments and results are copied between threads. */
export const TASKS = {
  cleanRichText: async () => (await import('../richText/cleanRichText.ts')).cleanRichText,
  unpackRecord: async () => (await import('../codec/unpackText.ts')).unpackRecord,
}

export type TaskName = keyof typeof TASKS
export type Task<Name extends TaskName> = Awaited<ReturnType<(typeof TASKS)[Name]>>
