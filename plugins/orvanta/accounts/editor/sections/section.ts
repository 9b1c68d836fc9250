import { useEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { AccountEditorStore } from '../AccountEditorStore.ts'
import type { FieldProps } from '../fields/validation.ts'
import type { Profile } from '../Profile.ts'
import { PERSON_TEXTS, PUBLISHER_TEXTS } from '../profileRules.ts'

export interface SectionProps {
  store: AccountEditorStore
}

const TEXTS = { ...PERSON_TEXTS, ...PUBLISHER_TEXTS }

/** The edited and the stored value of a field. */
export function valuesOf<Value>(store: AccountEditorStore, read: (profile: Profile) => Value) {
  return { value: read(store.profileClone), originalValue: read(store.profile ?? {}) }
}

/** What the field of one of the profile's texts takes beside its label. */
export function textOf(store: AccountEditorStore, name: keyof typeof TEXTS): Omit<FieldProps<string>, 'label'> {
  const { displayNameRequiredMsg, displayNameMinLengthMsg, websiteMsg } = lang.user.editAccount.validationMsgs
  const validation = {
    ...TEXTS[name],
    requiredValidationMsg: displayNameRequiredMsg,
    minLengthValidationMsg: displayNameMinLengthMsg,
    validationMsg: name === 'websiteUrl' ? websiteMsg : undefined,
  }
  return { name, validation, ...valuesOf(store, (profile) => profile[name]) }
}

/** For a section that stores what it edits by itself, when the page asks. The save tells whether it has worked. */
export function useOwnSave(store: AccountEditorStore, save: () => Promise<boolean>): void {
  useEffect(() => {
    store.ownSave = save
    return () => {
      store.ownSave = undefined
    }
  }, [store, save])
}
