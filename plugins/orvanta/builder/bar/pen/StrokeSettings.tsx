import { observer } from 'mobx-react-lite'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { type PenMode, PenState } from '#lesson/stage/ink/PenState.ts'
import { DropdownSection, ToolSlider } from '../base/dropdownParts.tsx'
import { AnnotationModeSelect } from './AnnotationModeSelect.tsx'

export interface SettingsProps {
  /** Called before a setting changes: that pen is to become the one in the teacher's hand. */
  onTakeInHand: (mode: PenMode) => void
}

interface StrokeSettingsProps extends SettingsProps {
  penMode: PenMode
  widthTitle: string
  styleTitle: string
}

/** The width and the drawing style of a pen or the eraser, also while another is in hand. */
export const StrokeSettings = observer(function StrokeSettings(props: StrokeSettingsProps) {
  const { penMode, widthTitle, styleTitle, onTakeInHand } = props
  return (
    <>
      <ToolSlider
        title={widthTitle}
        min={1}
        max={20}
        valueSuffix="px"
        value={PenState.penWidthForMode(PenState.flattenColorAndWidth(penMode))}
        onChange={(width) => {
          onTakeInHand(penMode)
          LessonToolStore.setPenWidth(width)
        }}
      />
      <DropdownSection title={styleTitle}>
        <AnnotationModeSelect
          selectedAnnotationMode={PenState.annotationModeForMode(penMode)}
          onAnnotationModePick={(style) => {
            onTakeInHand(penMode)
            LessonToolStore.setAnnotationMode(style)
          }}
        />
      </DropdownSection>
    </>
  )
})
