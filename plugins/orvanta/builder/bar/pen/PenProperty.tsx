import type { ReactNode } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { type AnnotationMode, ICONS, PEN_MODE, type PenMode, PenState } from '#lesson/stage/ink/PenState.ts'
import { ColorPalette } from '#ui-kit/controls/ColorPalette.tsx'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { DropdownSection, type ToolChoice, ToolChoices, ToolSlider } from '../base/dropdownParts.tsx'
import { DRAWING_STYLES } from './DrawingStyle.tsx'

/** The whiteboard's pen with all its settings. Changing one of them takes the pen in hand. */
export class PenProperty extends DropdownToolItem {
  static override toolName = 'PenProperty'
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    text: lang.tools.pen,
    action: TOOL_ACTION.PEN_MODE as string,
    sticky: true,
    hasSplit: true,
    disposedOnSelect: false,
    dropdownWrapperCls: 'pen-properties-dropdown',
  }

  /** The mode whose settings the item shows. They live in `PenState`, also while another tool is in hand. */
  get penMode(): PenMode {
    return LessonToolStore.penPenMode
  }

  get penWidth(): number {
    return PenState.penWidthForMode(PenState.flattenColorAndWidth(this.penMode))
  }

  get annotationMode(): AnnotationMode {
    return PenState.annotationModeForMode(this.penMode)
  }

  override getIconCls(): string {
    return ICONS[this.penMode]
  }

  override handleDefaultButtonDidClick(): void {
    this.takeInHand(this.penMode)
  }

  handleRangeChange = (width: number): void => {
    this.takeInHand(this.penMode)
    LessonToolStore.setPenWidth(width)
  }

  handleAnnotationModeDidClick = (mode: AnnotationMode): void => {
    this.takeInHand(this.penMode)
    LessonToolStore.setAnnotationMode(mode)
  }

  override renderDropdownContent(): ReactNode {
    const { tools } = lang
    return (
      <>
        <DropdownSection title={tools.pen}>
          <ToolChoices choices={offeredPens()} chosen={this.penMode} onChoose={this.takeInHand} />
        </DropdownSection>
        <DropdownSection title={tools.penColor}>
          <ColorPalette selectedColor={LessonToolStore.penPenColor} onColorDidClick={this.handleColorDidClick} />
        </DropdownSection>
        <ToolSlider
          title={tools.penWidth}
          min={1}
          max={20}
          valueSuffix="px"
          value={this.penWidth}
          onChange={this.handleRangeChange}
        />
        <DropdownSection title={tools.drawingStyle}>
          <ToolChoices
            choices={DRAWING_STYLES}
            chosen={this.annotationMode}
            onChoose={this.handleAnnotationModeDidClick}
          />
        </DropdownSection>
      </>
    )
  }

  private handleColorDidClick = (color: string): void => {
    this.takeInHand(this.penMode)
    LessonToolStore.setPenColor(color)
  }

  private takeInHand = (mode: PenMode): void => {
    LessonToolStore.setPenMode(mode)
    super.handleDefaultButtonDidClick()
  }
}

/** Shapes are recognised by the desktop shell. */
export function offeredPens(): ToolChoice<PenMode>[] {
  const pens = ['PEN', 'FINE_PEN', 'HIGHLIGHTER', 'SHAPE_RECOGNITION'] as const
  return pens
    .filter((pen) => pen !== PEN_MODE.SHAPE_RECOGNITION || DesktopBridge.recognitionService)
    .map((value) => ({ value, text: lang.lessonTools.toolPen.penMode[value], iconCls: ICONS[value] }))
}
