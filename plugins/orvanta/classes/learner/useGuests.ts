import { useLayoutEffect } from 'react'
import { PageUser } from '#foundation/rest/PageUser.ts'

/** For a page to which learners come without an account. */
export function useGuests(): void {
  useLayoutEffect(() => {
    PageUser.isForGuests = true
    return () => {
      PageUser.isForGuests = false
    }
  }, [])
}
