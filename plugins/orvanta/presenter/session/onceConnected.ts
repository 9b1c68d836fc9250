import { autorun } from 'mobx'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { reconnectedWithin } from '#foundation/collab/reconnectedWithin.ts'
import { showTrying } from '#foundation/rest/PageNotices.ts'
import { isConnectionFailure } from './sessionFailures.ts'

const PATIENCE = 60_000

/** What a teacher has pressed while the school couldn't be reached is done as soon as it can, as a request would be. */
export async function onceConnected<Result>(work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } catch (reason) {
    if (!isConnectionFailure(reason) || !(await isBackInTime())) throw reason
    return work()
  }
}

async function isBackInTime(): Promise<boolean> {
  const hide = showTryingUnlessAsked()
  const isBack = await reconnectedWithin(PATIENCE)
  hide()
  return isBack
}

/** Whoever has to sign in first reads that instead. */
function showTryingUnlessAsked(): () => void {
  let hide: (() => void) | undefined
  const stop = autorun(() => {
    hide?.()
    hide = ConnectionManager.isSignedOut ? undefined : showTrying()
  })
  return () => {
    stop()
    hide?.()
  }
}
