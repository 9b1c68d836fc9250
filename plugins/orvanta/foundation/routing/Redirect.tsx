import { useLayoutEffect } from 'react'
import { AppRouter } from './AppRouter.ts'

/** Puts another route in the place of the current one. */
export function Redirect({ to, state }: { to: string; state?: object }) {
  // At once, or it would take its place from another route that somebody opens meanwhile.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the place where the redirect began counts
  useLayoutEffect(() => AppRouter.replace(to, true, state), [to])
  return null
}
