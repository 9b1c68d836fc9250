import { DRAWN_ENTRANCE, TYPED_CODE } from '#tenant-server/contract/paths.ts'

export interface TypedAhead {
  code: string
  selection: [start: number | null, end: number | null]
  isSent: boolean
}

/** What a student has typed into the form that the school had drawn, while the application was still on its way. */
export function readTypedAhead(): TypedAhead | undefined {
  const kept = sessionStorage.getItem(TYPED_CODE)
  if (!kept) return undefined
  const { code, isSent } = JSON.parse(kept) as Pick<TypedAhead, 'code' | 'isSent'>
  const field = document.getElementById(DRAWN_ENTRANCE)?.querySelector('input')
  return { code, isSent, selection: [field?.selectionStart ?? code.length, field?.selectionEnd ?? code.length] }
}

/** What stands in the form outlasts that the page loads again. */
export function keepTyped(): void {
  const code = document.querySelector<HTMLInputElement>('.ov-learner-join__code')?.value
  if (code) keepCode({ code, isSent: false })
}

/** A code that `isSent` goes on by itself once the form is back, such as after a sign-in. */
export const keepCode = (code: Pick<TypedAhead, 'code' | 'isSent'>) =>
  sessionStorage.setItem(TYPED_CODE, JSON.stringify(code))

export const forgetTypedAhead = () => sessionStorage.removeItem(TYPED_CODE)
