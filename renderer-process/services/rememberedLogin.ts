import { STORAGE } from '../constants/STORAGE.ts'
import { LocalStore } from '../utils/LocalStore.ts'

/** The user name with which the sign-in fields begin when the teacher wants it remembered. */
export const rememberedLogin = {
  get isWanted(): boolean {
    return LocalStore.getValue(STORAGE.REMEMBER_ME) === true
  },
  set isWanted(isWanted: boolean) {
    LocalStore.setValue(STORAGE.REMEMBER_ME, isWanted)
    // Whose wish this is shows when somebody signs in.
    LocalStore.removeValue(STORAGE.USER_LOGIN_ID)
  },

  get loginId(): string {
    return (rememberedLogin.isWanted && LocalStore.getValue(STORAGE.USER_LOGIN_ID)) || ''
  },

  keep(loginId: string): void {
    if (rememberedLogin.isWanted) LocalStore.setValue(STORAGE.USER_LOGIN_ID, loginId)
  },
}
