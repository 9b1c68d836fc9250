/*
 * Checks that BoardService holds the board back until the page's own connection has settled, and
 * that a failed connection doesn't stop it.
 */
import { expect, test, vi } from 'vitest'
import { ConnectionManager } from '../collab/ConnectionManager.ts'
import { withResolvers } from '../utils/withResolvers.ts'
import { Board } from './Board.ts'
import { BoardService } from './BoardService.ts'

test("a board is looked for once the page's own connection is open, or can't be", async () => {
  const connect = vi.spyOn(Board, 'connect').mockReturnValue(undefined)
  const { promise, reject } = withResolvers<never>()
  vi.spyOn(ConnectionManager, 'openConnection').mockReturnValue(promise)
  const started = BoardService.start()
  // This gives `start` a chance to go on too early while the connection is still pending.
  await Promise.resolve()
  expect(connect).not.toHaveBeenCalled()
  reject('NotConnected')
  await started
  expect(connect).toHaveBeenCalledOnce()
})
