/*
 * Lets the note editor live inside an element that React leaves empty, mounting it with the panel
 * and destroying it when the panel goes.
 */
import { useEffect, useRef } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { learnerViews } from '../learnerViews.ts'

interface LearnerNotesPanelProps {
  sectionId?: string | null
  studentEnrolled?: boolean | null
  /**
   * Has to stay the same function between renders, or the effect below destroys the editor and
   * mounts it anew.
   */
  onNotesDidHide(): void
}

/** Holds the note editor for as long as the panel is shown. */
export function LearnerNotesPanel({
  sectionId = null,
  studentEnrolled = null,
  onNotesDidHide,
}: LearnerNotesPanelProps) {
  const holder = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const editor = learnerViews
      .mountNoteEditor(holder.current!, { sectionId, studentEnrolled, onHide: onNotesDidHide })
      .catch((reason) => void ErrorLog.error('LearnerNotesPanel', reason))
    // Mounting takes a while, so the cleanup waits for it: a panel closed early still gets its
    // editor destroyed. After a failure there is nothing to destroy.
    return () => void editor.then((destroy) => destroy?.())
  }, [sectionId, studentEnrolled, onNotesDidHide])
  return <div ref={holder} className="ov-learner__notes" />
}
