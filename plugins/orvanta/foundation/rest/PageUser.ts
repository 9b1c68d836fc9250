import { withResolvers } from '../utils/withResolvers.ts'

/** For whom this page was opened. What is done on it counts for nobody else, whoever has signed in meanwhile. */
export const PageUser = {
  /** Nothing while nobody is signed in, and for learners without an account. */
  id: undefined as string | undefined,
  /** Whether the page is of no use without a sign-in. Others, such as a guest's in a class, do without what is refused. */
  isNeeded: false,
  /** Whether it is for learners without an account: nothing there is done by a sibling who has signed in in another tab. */
  isForGuests: false,
  /** Asks the user to sign in over the page. False when they don't. The desktop shell has its own way. */
  askToSignIn: undefined as (() => Promise<boolean>) | undefined,
  /** How often they have. */
  returns: 0,
  /** The question stands on the page. */
  get isAsked(): boolean {
    return asking !== undefined
  },
  /** Somebody else, who has signed in over it, leaves it. They can neither stop nor save anything here. */
  isLeftToOther: false,
  signInAgain,
  leaveToOther,
}

let asking: Promise<boolean> | undefined
let refused = withResolvers<boolean>()
/** Whoever closes the sign-in isn't asked again for what the page does by itself, but by the next press. */
let isDeclined = false

/** All that was refused waits for the same sign-in. What was asked before the latest, after so many `returns`, needs no other. */
function signInAgain(returns = PageUser.returns): Promise<boolean> {
  if (returns < PageUser.returns) return Promise.resolve(true)
  if (!PageUser.isLeftToOther)
    asking ??= ask().finally(() => {
      asking = undefined
    })
  return Promise.race([refused.promise, asking ?? refused.promise])
}

/** Whoever else has signed in over the page leaves it. What it stops and saves before can't wait for its own user. */
async function leaveToOther(mayLeave: () => Promise<boolean>): Promise<boolean> {
  PageUser.isLeftToOther = true
  refused.resolve(false)
  try {
    return await mayLeave()
  } finally {
    PageUser.isLeftToOther = false
    refused = withResolvers<boolean>()
  }
}

async function ask(): Promise<boolean> {
  if (!PageUser.id || !PageUser.askToSignIn || isDeclined) return false
  const isBack = await PageUser.askToSignIn()
  if (isBack) PageUser.returns += 1
  else awaitPress()
  return isBack
}

function awaitPress(): void {
  isDeclined = true
  const pressed = new AbortController()
  const handlePress = () => {
    isDeclined = false
    pressed.abort()
  }
  for (const press of ['pointerdown', 'keydown']) {
    addEventListener(press, handlePress, { capture: true, signal: pressed.signal })
  }
}
