/*
 * Offers the banks of one source that fit the typed words and hands the chosen ones to the owner.
 * Typing lands in `typed` and, after a pause, in `filterValue`, which is joined with the source
 * type into one context string for `useReferenceList`. `BANKS.source` splits that string again and
 * asks `browse` for the matches.
 */
import { useEffect, useState } from 'react'
import { browse } from '#drive/services/browse.ts'
import { getProviderIdForSourceType } from '#drive/services/providerRegistry.ts'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { type ReferenceList, useReferenceList } from '#ui-kit/pickers/useReferenceList.ts'

export interface ChosenBank {
  objectId?: string
  name: string
}

interface ItemBankMultiselectProps {
  id?: string
  'aria-label'?: string
  sourceType: string
  value: ChosenBank[]
  onChange: (banks: ChosenBank[]) => unknown
}

const TYPING_PAUSE = 1000

/** The context is the source and, after a line break, the words. */
const BANKS: ReferenceList<ChosenBank> = {
  needsContext: true,
  async source(context = '') {
    // 'X\nhalf' gives the source 'X' and the words 'half'. Without a line break `words` is
    // undefined.
    const [sourceType = '', words] = context.split('\n')
    const filter = { objectTypes: ['ACTIVITYBANK'], allDrive: true }
    const newestFirst = { field: 'lastUpdatedOn', dir: 'desc' }
    const folderId = getProviderIdForSourceType(sourceType)
    const { data } = await browse(folderId, '', sourceType, filter, newestFirst, { pageSize: 20 }, words)
    return data.map(({ objectId, name }) => ({ objectId, name }))
  },
}

/** Searches a source for banks as the teacher types. What was found last stays in the list. */
export function ItemBankMultiselect({ sourceType, onChange, ...props }: ItemBankMultiselectProps) {
  const [typed, setTyped] = useState('')
  const [filterValue, setFilterValue] = useState('')
  const { items, isLoading } = useReferenceList(BANKS, filterValue && `${sourceType}\n${filterValue}`)
  useEffect(() => {
    const timer = setTimeout(setFilterValue, TYPING_PAUSE, typed)
    // Each keystroke cancels the timer of the one before: 'a', 'ab' and 'abc' typed in quick
    // succession set the filter once, to 'abc'.
    return () => clearTimeout(timer)
  }, [typed])
  return (
    <div data-role="ov-item-bank-multiselect" onInput={({ target }) => setTyped((target as HTMLInputElement).value)}>
      <Multiselect
        {...props}
        data={items}
        busy={isLoading}
        textField="name"
        valueField="objectId"
        onChange={(banks) => onChange(banks as ChosenBank[])}
      />
    </div>
  )
}
