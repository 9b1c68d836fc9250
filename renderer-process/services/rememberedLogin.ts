import { STORAGE } from '../constants/STORAGE.ts'
import { LocalStore } from '../utils/LocalStore.ts'

/** The user name with which the sign-in fields begin when the teacher wants it remembered. */
const remembered = (wish: string, name: string) => ({
  get isWanted(): boolean {
    return LocalStore.getValue(wish) === true
  },
  set isWanted(isWanted: boolean) {
    LocalStore.setValue(wish, isWanted)
    // Whose wish this is shows when somebody signs in.
    LocalStore.removeValue(name)
  },

  get loginId(): string {
    return (this.isWanted && LocalStore.getValue(name)) || ''
  },

  keep(loginId: string): void {
    if (this.isWanted) LocalStore.setValue(name, loginId)
  },
})

/** At the school. */
export const rememberedLogin = remembered(STORAGE.REMEMBER_ME, STORAGE.USER_LOGIN_ID)

/** For HTTP sign-ins. Who stays signed in at the school is another matter. */
export const rememberedHttpLogin = remembered(STORAGE.REMEMBER_HTTP_NAME, STORAGE.HTTP_NAME)
