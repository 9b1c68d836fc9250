import { ConnectionManager } from '../collab/ConnectionManager.ts'
import { Board } from './Board.ts'

/** Connects the board when the application starts. */
export const BoardService = {
  /**
   * The page's own connection goes first: Firefox opens web sockets to one computer one after the other, and the event bus
   * doesn't wait for long before it makes do with less.
   */
  async start(): Promise<void> {
    await ConnectionManager.openConnection().catch(() => undefined)
    Board.connect()
  },
}
