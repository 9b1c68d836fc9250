import { useLayoutEffect } from 'react'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { UserStore } from '#foundation/users/UserStore.ts'

/** For a page to which learners come without an account. */
export function useGuests(): void {
  useLayoutEffect(() => {
    const leave = letGuestsAct()
    return leave
  }, [])
}

/** A connection that somebody has opened who is signed in at the device speaks for them, and a guest's doesn't. */
function letGuestsAct(): () => void {
  const dropOthers = () => (UserStore.isStaff() || UserStore.isGuest) && ConnectionManager.drop()
  const end = UserStore.letGuestsAct()
  dropOthers()
  return () => {
    dropOthers()
    end()
  }
}
