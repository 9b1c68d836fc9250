/*
 * Builds one choice for each value of `ANNOTATION_MODE` and passes a pick to the caller. It keeps
 * nothing itself, so the mark moves only when a new `selectedAnnotationMode` comes in.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ANNOTATION_MODE, type AnnotationMode } from '#lesson/stage/ink/PenState.ts'
import { ToolChoices } from '../base/dropdownParts.tsx'

interface AnnotationModeSelectProps {
  disabled?: boolean
  selectedAnnotationMode?: AnnotationMode
  onAnnotationModePick: (mode: AnnotationMode) => unknown
}

/** Whether strokes are free, or held to one axis. */
export function AnnotationModeSelect(props: AnnotationModeSelectProps) {
  // Each mode other than `FREEHAND` gets the same vertical line icon. The value is added as a
  // second class so that styles can tell them apart, as in 'p-icon-tool-line-vertical HORIZONTAL'.
  const choices = Object.values(ANNOTATION_MODE).map((value) => ({
    value,
    text: lang.lessonTools.toolAnnotationMode[value],
    iconCls: `${value === ANNOTATION_MODE.FREEHAND ? 'p-icon-tool-freehand' : 'p-icon-tool-line-vertical'} ${value}`,
  }))
  return (
    <ToolChoices
      className="ov-lesson-tools-mode-select"
      choices={choices}
      disabled={props.disabled}
      chosen={props.selectedAnnotationMode}
      onChoose={props.onAnnotationModePick}
    />
  )
}
