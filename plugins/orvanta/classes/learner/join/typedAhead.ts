import { DRAWN_ENTRANCE, TYPED_CODE } from '#tenant-server/contract/paths.ts'

export interface TypedAhead {
  code: string
  selection: [start: number | null, end: number | null]
  isSent: boolean
}

/** What a student has typed into the form that the school had drawn, while the application was still on its way. */
export function readTypedAhead(): TypedAhead | undefined {
  const form = document.getElementById(DRAWN_ENTRANCE)
  const field = form?.querySelector('input')
  const kept = sessionStorage.getItem(TYPED_CODE)
  sessionStorage.removeItem(TYPED_CODE)
  if (!form || !field) return kept ? { code: kept, selection: [kept.length, kept.length], isSent: false } : undefined
  const { value, selectionStart, selectionEnd } = field
  return { code: value, selection: [selectionStart, selectionEnd], isSent: 'sent' in form.dataset }
}
