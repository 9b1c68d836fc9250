import { STORAGE } from '../../constants/STORAGE.ts'
import { LocalStore } from '../../utils/LocalStore.ts'

/** The user name last typed for an HTTP sign-in. Who stays signed in at the school is another matter. */
export const rememberedName = {
  get isWanted(): boolean {
    return LocalStore.getValue(STORAGE.REMEMBER_HTTP_NAME) === true
  },
  set isWanted(isWanted: boolean) {
    LocalStore.setValue(STORAGE.REMEMBER_HTTP_NAME, isWanted)
  },

  get name(): string {
    return (rememberedName.isWanted && LocalStore.getValue(STORAGE.HTTP_NAME)) || ''
  },

  keep(name: string): void {
    if (rememberedName.isWanted) LocalStore.setValue(STORAGE.HTTP_NAME, name)
  },
}
