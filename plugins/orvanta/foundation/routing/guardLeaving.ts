import { keepSignedIn } from '../users/keepSignedIn.ts'
import { AppRouter } from './AppRouter.ts'

interface Guard {
  isDirty: () => boolean
  mayLeave: () => Promise<boolean>
}

/** The newest last. */
const guards = new Set<Guard>()
let asking: Promise<boolean> | undefined
let isReloading = false

/**
 * Holds back a change of the route, the closing of the tab and the end of the sign-in while there is something to
 * lose. Gives back the function that ends it.
 */
export function guardLeaving(isDirty: () => boolean, mayLeave: () => Promise<boolean>): () => void {
  const guard = { isDirty, mayLeave }
  const watch = new AbortController()
  guards.add(guard)
  AppRouter.holdBack = () => ([...guards].some((one) => one.isDirty()) ? mayLeavePage() : undefined)
  const handleUnload = (event: Event) => !isReloading && isDirty() && event.preventDefault()
  window.addEventListener('beforeunload', handleUnload, { signal: watch.signal })
  const stopKeepingSignIn = keepSignedIn(isDirty)
  return () => {
    stopKeepingSignIn()
    guards.delete(guard)
    watch.abort()
  }
}

/** Whether everything on the page that has something to lose agrees to go: for a step that changes no route. */
export function mayLeavePage(): Promise<boolean> {
  asking ??= askAll().finally(() => {
    asking = undefined
  })
  return asking
}

/** Loads the page afresh. Whoever asks for it gives up what is unsaved. */
export function reloadPage(): void {
  isReloading = true
  location.reload()
}

// The desktop shell asks it before it closes the window.
Object.assign(globalThis, { mayLeavePage })

/** A form that lies over another is asked first. */
async function askAll(): Promise<boolean> {
  for (const { isDirty, mayLeave } of [...guards].reverse()) {
    if (isDirty() && !(await mayLeave())) return false
  }
  return true
}
