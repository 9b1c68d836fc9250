import { useEffect, useState } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** A list of the back-end that pickers offer. */
export interface ReferenceList<Item> {
  /** The context is what the list depends on, such as the country of a list of states. */
  source: (context?: string) => Promise<Item[]>
  /** Isn't asked for while there is no context. */
  needsContext?: boolean
  /** Kept for all pickers of the page once it has arrived. */
  isShared?: boolean
  /** Its names are shown as they come, whatever built-in name one may equal: classes, schools, states. */
  hasOwnNames?: boolean
  kept?: Item[]
}

/** The entries of the newest context. They stay until others have arrived, and `loaded` never turns false again. */
export function useReferenceList<Item>(list: ReferenceList<Item>, context?: string) {
  const isAsked = Boolean(context || !list.needsContext)
  const [items, setItems] = useState(list.kept)
  const [isLoading, setLoading] = useState(isAsked && !list.kept)
  useEffect(() => {
    setLoading(isAsked && !list.kept)
    if (!isAsked) return
    let isWanted = true
    readList(list, context)
      .then((read) => isWanted && setItems(read ?? NONE))
      .catch((error) => ErrorLog.error('useReferenceList -> source', error))
      .finally(() => isWanted && setLoading(false))
    return () => {
      isWanted = false
    }
  }, [list, context, isAsked])
  return { items: items ?? NONE, isAsked, isLoading, loaded: items !== undefined }
}

const NONE: never[] = []

async function readList<Item>(list: ReferenceList<Item>, context?: string): Promise<Item[]> {
  // Another picker's list may have arrived since this one was drawn.
  if (list.kept) return list.kept
  const items = await list.source(context)
  if (list.isShared) list.kept = items
  return items
}
