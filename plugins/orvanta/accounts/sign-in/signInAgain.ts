import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { lang } from '#foundation/locale/lang.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { mayReloadPage } from '#foundation/routing/guardLeaving.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { WindowView } from '#ui-kit/legacy/windows/WindowView.tsx'
import { gotoOrvanta } from './gotoOrvanta.ts'
import { SignInView } from './SignInView.tsx'

/** Has the page's user sign in over the page, which stays as it is. False when they close the window instead. */
export async function signInAgain(): Promise<boolean> {
  const { promise, resolve } = withResolvers<boolean>()
  const wanted = { account: UserStore.user?.userName, loginMessage: lang.core.errors.invalidSession }
  const form = new SignInView({
    ...wanted,
    role: UserStore.isStudent() ? 'student' : 'teacher',
    loginSuccessCallback: async () => {
      if (await UserStore.renew()) resolve(true)
      // The page is nothing for anybody else.
      else if (await PageUser.leaveToOther(mayReloadPage)) gotoOrvanta()
      else Object.assign(form, wanted)
    },
  })
  const modal = new WindowView({
    title: form.loginTitle,
    wrapperCls: 'ov-account-window',
    content: form,
    onClose: () => resolve(false),
  })
  form.set('loginTitle', '')
  modal.open()
  // They may have signed in in another tab.
  const stopWaiting = onPageReturn(async () => (await UserStore.renew()) && resolve(true))
  try {
    return await promise
  } finally {
    stopWaiting()
    modal.destroy()
    form.destroy()
  }
}
