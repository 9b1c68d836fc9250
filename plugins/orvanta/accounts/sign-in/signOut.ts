import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { giveUpKept } from '#foundation/rest/laterSaves.ts'
import { guardLeaving, leaveUnasked, mayCloseWindow } from '#foundation/routing/guardLeaving.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { listBegun } from '#foundation/utils/TabDrafts.ts'

/** Signs out and goes on to another page. Whoever stays with unsaved work or a running activity stays signed in. */
export async function signOut(goOn: () => void, begun = listBegun()): Promise<void> {
  if (!(await (begun.length > 0 ? askForBegun() : mayCloseWindow()))) return
  try {
    await UserContext.logout()
  } catch {
    // On a shared computer somebody must know that they are still signed in.
    showNotice({ type: 'error', text: lang.core.userDropdown.logOutFailed, timeout: 0 })
    return
  }
  for (const key of begun) localStorage.removeItem(key)
  // The page goes without closing its forms.
  giveUpKept()
  leaveUnasked(goOn)
}

/** What was begun on another page goes with the sign-in, and no form there is left to ask. */
async function askForBegun(): Promise<boolean> {
  const { askToDiscard } = await import('#ui-kit/modals/askToDiscard.ts')
  const stopAsking = guardLeaving(
    () => true,
    async () => true,
    askToDiscard,
  )
  return mayCloseWindow().finally(stopAsking)
}
