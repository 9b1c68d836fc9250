import { useEffect, useRef, useState } from 'react'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { AssessmentPlayerStore, type PlayerSetting } from './AssessmentPlayerStore.ts'

/** The store of the assessment with that token, from its start until the component goes. */
export function usePlayerStore(setting: PlayerSetting): AssessmentPlayerStore | undefined {
  const [store, setStore] = useState<AssessmentPlayerStore>()
  const latest = useRef(setting)
  useEffect(() => {
    latest.current = setting
  })
  const { assessmentToken } = setting
  useEffect(() => {
    const opened = new AssessmentPlayerStore({ ...latest.current, assessmentToken })
    setStore(opened)
    void opened.startAssessment()
    // Each time anew, as that also wakes answers which wait for the network.
    const stopListening = onPageReturn(() => void opened.refresh())
    return () => {
      stopListening()
      void opened.exitAssessment()
    }
  }, [assessmentToken])
  return store
}
