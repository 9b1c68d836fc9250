import { ask, socketAddress } from './localSocket.ts'
import type { Notice } from './main/HostSystem.ts'

/** What a scenario may ask of a shell that runs with `HOST_TEST=1`. */
export interface TestRequests {
  /** Where a browser driver attaches to the shell's windows. */
  browserAddress(): string | Promise<string>
  /** Answers the next dialog in the user's place: the index of a button or a path; nothing closes it. */
  answerDialog(value?: number | string): void
  notices(): Notice[]
  /** Addresses and folders that the shell has handed to the user's own programs. */
  opened(): string[]
  setOffline(offline: boolean): void
  /** The operating system's wish to open a file. */
  openFile(path: string): void
}

export type TestClient = {
  [Name in keyof TestRequests]: (
    ...args: Parameters<TestRequests[Name]>
  ) => Promise<Awaited<ReturnType<TestRequests[Name]>>>
}

/** The controls of the shell that keeps its data in this folder. */
export function connectTestControls(dataFolder: string): TestClient {
  const address = socketAddress(dataFolder, 'test')
  const caller =
    (name: string) =>
    async (...args: unknown[]) => {
      const answer = await ask(address, JSON.stringify({ name, args }))
      if (answer === undefined) throw new Error('The shell isn’t running with HOST_TEST=1')
      const { value, error } = JSON.parse(answer)
      if (error !== undefined) throw new Error(error)
      return value
    }
  return new Proxy({} as TestClient, {
    get: (_, name) => (typeof name === 'string' && name !== 'then' ? caller(name) : undefined),
  })
}
