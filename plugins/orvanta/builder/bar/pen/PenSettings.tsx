/*
 * Shows the kinds of pen, the colours and the stroke settings, all for the store's `penPenMode`.
 * Picking a kind just calls `onTakeInHand`; picking a colour does that first and then writes the
 * colour. The new values come back through the store, which the observer follows, so nothing is
 * kept here.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ICONS, type PenMode } from '#lesson/stage/ink/PenState.ts'
import { DropdownSection, type ToolChoice, ToolChoices } from '../base/dropdownParts.tsx'
import { LessonToolsColorPalette } from '../style/LessonToolsColorPalette.tsx'
import { canRecognize } from './RecognitionModes.tsx'
import { type SettingsProps, StrokeSettings } from './StrokeSettings.tsx'

/** The kinds of pen, and the settings of the last one that drew. */
export const PenSettings = observer(function PenSettings({ onTakeInHand }: SettingsProps) {
  const { penPenMode: penMode, penPenColor } = LessonToolStore
  const { penColor, penWidth, penStyle } = lang.lessonTools.toolPen
  // Shape recognition needs the desktop shell's service: there are four kinds with it and three
  // without.
  const pens: PenMode[] = ['PEN', 'FINE_PEN', 'HIGHLIGHTER', ...(canRecognize() ? ['SHAPE_RECOGNITION' as const] : [])]
  function handleColorPick(color: string): void {
    // The order matters, as `setPenColor` is told no mode. With the eraser in hand, the pen has to
    // be taken up before the colour is set.
    onTakeInHand(penMode)
    LessonToolStore.setPenColor(color)
  }
  return (
    <>
      <DropdownSection title={lang.tools.pen}>
        <ToolChoices choices={pens.map(penChoice)} chosen={penMode} onChoose={onTakeInHand} />
      </DropdownSection>
      <DropdownSection title={penColor}>
        <LessonToolsColorPalette selectedColor={penPenColor} onColorPick={handleColorPick} />
      </DropdownSection>
      <StrokeSettings {...{ penMode, onTakeInHand }} widthTitle={penWidth} styleTitle={penStyle} />
    </>
  )
})

export function penChoice(value: PenMode): ToolChoice<PenMode> {
  // `Partial` admits modes without a name of their own, which then get the general text for a pen.
  const names: Partial<Record<PenMode, string>> = lang.lessonTools.toolPen.penMode
  return { value, text: names[value] ?? lang.tools.pen, iconCls: ICONS[value] }
}
