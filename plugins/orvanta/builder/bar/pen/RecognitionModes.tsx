/*
 * Offers the two ways to read handwriting and tells whether recognition is available at all. A
 * pick goes to `onTakeInHand`, which in `TextRecognitionSelector` stores the mode; the observer
 * then redraws the mark and the title. Other pen files use the availability test to hide what
 * can't work without the service.
 */
import { observer } from 'mobx-react-lite'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ICONS, PEN_MODE, type PenMode } from '#lesson/stage/ink/PenState.ts'
import { DropdownSection, type ToolChoice, ToolChoices } from '../base/dropdownParts.tsx'
import type { SettingsProps } from './StrokeSettings.tsx'

/** Whether marked handwriting is read as words or as a formula. */
export const RecognitionModes = observer(function RecognitionModes({ onTakeInHand }: SettingsProps) {
  const choices = [PEN_MODE.TEXT_RECOGNITION, PEN_MODE.MATH_RECOGNITION].map(recognitionChoice)
  // The title is the text of the chosen mode, so it changes with the pick.
  return (
    <DropdownSection title={recognitionChoice(LessonToolStore.hwrPenMode).text}>
      <ToolChoices choices={choices} chosen={LessonToolStore.hwrPenMode} onChoose={onTakeInHand} />
    </DropdownSection>
  )
})

export function recognitionChoice(value: PenMode): ToolChoice<PenMode> {
  const { TEXT_RECOGNITION, MATH_RECOGNITION } = lang.lessonTools.toolTextRecognitionSelector.penMode
  // Any mode but `MATH_RECOGNITION` gets the text for words, while the icon is looked up by the
  // mode itself.
  return {
    value,
    iconCls: ICONS[value],
    text: value === PEN_MODE.MATH_RECOGNITION ? MATH_RECOGNITION : TEXT_RECOGNITION,
  }
}

/** Handwriting and shapes are recognised by the desktop shell. */
export const canRecognize = (): boolean => Boolean(DesktopBridge.recognitionService)
