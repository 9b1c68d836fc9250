import { useEffect, useState } from 'react'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'

const drafts = new TabDrafts<unknown>('form')

/**
 * What a form holds outlasts the page, as tablets throw pages away in the background. Gives what was begun about its
 * subject on such a page, and what keeps the present state, or with none ends that. The draft goes with the form.
 */
export function useDraft<Draft>(subject: string): [Draft | undefined, (draft?: Draft) => void] {
  const key = `${PageUser.id} ${subject}`
  const [begun] = useState(() => drafts.get(key) as Draft | undefined)
  useEffect(() => drafts.hold(key), [key])
  return [begun, (draft) => (draft === undefined ? drafts.delete(key) : drafts.set(key, draft))]
}
