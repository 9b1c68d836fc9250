import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { keepSignedIn } from '../users/keepSignedIn.ts'
import { AppRouter } from './AppRouter.ts'

interface Guard {
  isDirty: () => boolean
  mayLeave: () => Promise<boolean>
}

/** The newest last. */
const guards = new Set<Guard>()
let asking: Promise<boolean> | undefined
let closing: Promise<boolean> | undefined
let isGivenUp = false
let isAgreed = false

/** So often a page that is saving is asked again whether it has done, before its user is. */
const SAVING_CHECKS = 4
const CHECK_PAUSE = 500

/**
 * Holds back a change of the route, the closing of the tab and the end of the sign-in while there is something to
 * lose. Gives back the function that ends it.
 */
export function guardLeaving(isDirty: () => boolean, mayLeave: () => Promise<boolean>): () => void {
  const guard = { isDirty, mayLeave }
  const watch = new AbortController()
  guards.add(guard)
  AppRouter.holdBack = () => ([...guards].some((one) => one.isDirty()) ? mayLeavePage() : undefined)
  const handleUnload = (event: Event) => !isGivenUp && isDirty() && event.preventDefault()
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

/** As `mayLeavePage`, before the page is loaded afresh: the desktop shell does that without a browser's question, too. */
export function mayReloadPage(): Promise<boolean> {
  return DesktopBridge.isEmbeddedInsideDesktop() ? mayCloseWindow() : mayLeavePage()
}

/** Loads the page afresh. Whoever asks for it gives up what is unsaved. */
export function reloadPage(): void {
  isGivenUp = true
  // The browser may ask for the sake of something else, such as an upload. Whoever stays then has all guards again.
  window.addEventListener('beforeunload', () => setTimeout(takeBack), { once: true })
  location.reload()
}

function takeBack(): void {
  isGivenUp = false
}

/** Leaves the page after `mayCloseWindow` without a browser's question, which would come too late after a sign-out. */
export function leaveUnasked(go: () => void): void {
  isAgreed = true
  go()
}

// A browser calls the listeners of this event in their order, also those that capture, so this one is there first.
globalThis.addEventListener?.('beforeunload', (event) => {
  if (isAgreed) Object.assign(event, { preventDefault: () => {} })
  isAgreed = false
})

/**
 * The desktop shell closes its window, and a sign-out ends the page, without the question that a browser asks for what is
 * still being sent or saved, so that gets its time here, and then a question of ours.
 */
export function mayCloseWindow(): Promise<boolean> {
  closing ??= settleAll().finally(() => {
    closing = undefined
  })
  return closing
}

async function settleAll(): Promise<boolean> {
  if (!(await mayLeavePage())) return false
  for (let checks = 0; wouldBeAsked(); checks++) {
    if (checks === SAVING_CHECKS) return (await import('#ui-kit/modals/askToDiscard.ts')).askToDiscard()
    await new Promise((resolve) => setTimeout(resolve, CHECK_PAUSE))
  }
  return true
}

/** Whether a browser would ask before it closes the page, but for the forms that have agreed. */
function wouldBeAsked(): boolean {
  isGivenUp = true
  try {
    return !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  } finally {
    isGivenUp = false
  }
}

// Under this name the shell asks it.
Object.assign(globalThis, { mayLeavePage: mayCloseWindow })

/** A form that lies over another is asked first. */
async function askAll(): Promise<boolean> {
  for (const { isDirty, mayLeave } of [...guards].reverse()) {
    if (isDirty() && !(await mayLeave())) return false
  }
  return true
}
