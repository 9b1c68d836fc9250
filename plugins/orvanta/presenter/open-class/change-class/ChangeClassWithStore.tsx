import { observer } from 'mobx-react-lite'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import { describeStake, findStake } from '../../session/store/atStake.ts'
import type { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import type { ClassEntry } from './describeClass.ts'
import { type ClassChange, OVOCMClassList } from './OVOCMClassList.tsx'

interface ChangeClassProps {
  store: ClassSessionStore
  teacherClasses?: readonly ClassEntry[]
}

/** Connects the session to another class. A change that fails says so and frees the list. */
export const ChangeClassWithStore = observer(function ChangeClassWithStore({
  store,
  teacherClasses,
}: ChangeClassProps) {
  const [change, setChange] = useState<ClassChange>({})
  const [stakes, setStakes] = useState<string[]>([])
  const connectionsCount = store.connectedUsers.length
  const list = useRef<HTMLElement>(null)

  const connect = async (classId: string, way: keyof ClassChange) => {
    setChange({ [way]: classId, connectingToClassId: classId })
    await store.connectToClass(classId).catch(showSessionFailure)
    flushSync(() => setChange({}))
    // The pressed button is one no more, and Escape is heard only where the focus is.
    if (document.activeElement === document.body)
      list.current?.querySelector<HTMLElement>('button[aria-current]')?.focus()
  }
  const handleClassSelect = async (classId?: string) => {
    if (!classId) return setChange({})
    // The change itself tells why it fails.
    const stake = await findStake().catch(() => undefined)
    setStakes(stake ? describeStake(stake) : [])
    if (stake || connectionsCount > 0) setChange({ confirmConnectToClassId: classId })
    else await connect(classId, 'connectingWithoutConfirmId')
  }
  return (
    <section ref={list} className="ov-ocm-change-class-ui ov-ocm-single-column-layout">
      <OVOCMClassList
        {...change}
        data={teacherClasses}
        // Between two sessions no class is connected, not even the one without a name.
        connectedClassId={store.isSessionActive ? store.sessionState.sectionId : 'none'}
        connectionsCount={connectionsCount}
        stakes={stakes}
        onClassSelect={handleClassSelect}
        onConnectClassClick={(classId) => connect(classId, 'confirmConnectToClassId')}
      />
    </section>
  )
})
