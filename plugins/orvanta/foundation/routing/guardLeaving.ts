import { oneRun } from '../events/oneRun.ts'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { keepSignedIn } from '../users/keepSignedIn.ts'
import { AppRouter } from './AppRouter.ts'

type Question = () => Promise<boolean>
type Ending = 'mayLeave' | 'mayEnd'

interface Guard {
  isDirty: () => boolean
  mayLeave: Question
  mayEnd: Question
}

/** The newest last. */
const guards = new Set<Guard>()
let isGivenUp = false
let isAgreed = false

/** So often a page that is saving is asked again whether it has done, before its user is. */
const SAVING_CHECKS = 4
const CHECK_PAUSE = 500

/**
 * Holds back a change of the route, the closing of the tab and the end of the sign-in while there is something to
 * lose. Gives back the function that ends it. What the tab keeps can be lost only with that, or with its user: `mayEnd`
 * asks then.
 */
export function guardLeaving(isDirty: () => boolean, mayLeave: Question, mayEnd = mayLeave): () => void {
  const guard = { isDirty, mayLeave, mayEnd }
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
export const mayLeavePage = (): Promise<boolean> => askOnce('mayLeave')

const askOnce = oneRun(askAll)

/** As `mayLeavePage`, before the page is loaded afresh: the desktop shell does that without a browser's question, too. */
export function mayReloadPage(): Promise<boolean> {
  return DesktopBridge.isEmbeddedInsideDesktop() ? settle('mayLeave') : mayLeavePage()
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
export const mayCloseWindow = (): Promise<boolean> => settle('mayEnd')

const settle = oneRun(async (question: Ending): Promise<boolean> => {
  if (!(await askOnce(question))) return false
  for (let checks = 0; wouldBeAsked(); checks++) {
    if (checks === SAVING_CHECKS) return (await import('#ui-kit/modals/askToDiscard.ts')).askToDiscard()
    await new Promise((resolve) => setTimeout(resolve, CHECK_PAUSE))
  }
  return true
})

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

/** A form that lies over another is asked first. Two with the same question are one to their user. */
async function askAll(question: Ending): Promise<boolean> {
  const agreed = new Set<Question>()
  for (const guard of [...guards].reverse()) {
    const ask = guard[question]
    if (agreed.has(ask) || !guard.isDirty()) continue
    if (!(await ask())) return false
    agreed.add(ask)
  }
  return true
}
