import { useEffect } from 'react'
import { AppRouter } from './AppRouter.ts'

/** Puts another route in the place of the current one. */
export function Redirect({ to, state }: { to: string; state?: object }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the place where the redirect began counts
  useEffect(() => AppRouter.replace(to, true, state), [to])
  return null
}
