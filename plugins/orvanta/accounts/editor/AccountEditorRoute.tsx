import { useEffect, useState } from 'react'
import { askToSave } from '#assignments/frame/askToSave.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { UserDisplayRefresher } from '../profile/UserDisplayRefresher.ts'
import { AccountEditorPage } from './AccountEditorPage.tsx'
import { AccountEditorStore } from './AccountEditorStore.ts'
import { readPlace } from './sectionTree.ts'

const SECTION = 'section'

/** The account editor at the section that the address names, so that a reload opens it again. */
export default function AccountEditorRoute() {
  const [store] = useState(
    () => new AccountEditorStore(readPlace(HashState.get(SECTION, true)), (place) => HashState.set(SECTION, place)),
  )
  useEffect(() => {
    void store.updateProfileFromDB()
    const mayLeave = async () => {
      const isSettled = await savedInTime(store.settleEdits(await askToSave()))
      // The fields report only when they are drawn again, and the move comes first.
      if (isSettled) store.dirtyReport(false)
      return isSettled
    }
    return guardLeaving(() => store.formDirty, mayLeave)
  }, [store])
  useEffect(() => {
    UserDisplayRefresher.listeners.add(store.takeAvatar)
    return () => void UserDisplayRefresher.listeners.delete(store.takeAvatar)
  }, [store])
  useEffect(() => onPageReturn(store.catchUp), [store])
  return <AccountEditorPage store={store} />
}
