import { useEffect, useRef, useState } from 'react'
import { onReconnect } from '#foundation/collab/onReconnect.ts'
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
    const refresh = () => void opened.refresh()
    // Time in which the school was away is given back.
    const stopListening = [onPageReturn(opened.takeUpAnswer), onPageReturn(refresh), onReconnect(refresh)]
    return () => {
      for (const stop of stopListening) stop()
      void opened.exitAssessment()
    }
  }, [assessmentToken])
  return store
}
