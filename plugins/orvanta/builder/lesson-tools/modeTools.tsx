/*
 * These tools stay in hand once chosen and decide what a press on the card does. Apart from the
 * selector, they share one split button with a settings panel, which hands its content a function
 * to close it. Each choice goes through takeInHand, which writes the pen mode and then the tool
 * name to the tool store. The buttons observe that store and the active card, so they follow
 * changes made elsewhere.
 */
import { observer } from 'mobx-react-lite'
import { type MouseEvent, type ReactNode, useEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonActiveCardStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ICONS, PEN_MODE, type PenMode } from '#lesson/stage/ink/PenState.ts'
import { DropdownSection } from '../bar/base/dropdownParts.tsx'
import { CLEAR_TYPES, clearCard } from '../bar/card/clearCard.ts'
import { EraserSettings } from '../bar/pen/EraserSettings.tsx'
import { PenSettings, penChoice } from '../bar/pen/PenSettings.tsx'
import { canRecognize, RecognitionModes, recognitionChoice } from '../bar/pen/RecognitionModes.tsx'
import { showColor } from '../bar/style/ComponentFill.tsx'
import { LessonToolsColorPalette } from '../bar/style/LessonToolsColorPalette.tsx'
import { activateTool, LessonToolItem } from './frame/LessonToolItem.tsx'
import { LessonToolPanel, usePanel } from './frame/LessonToolPanel.tsx'
import type { LessonToolProps, Needs } from './frame/ToolBar.tsx'

export const ToolSelector = observer(function ToolSelector(_: LessonToolProps) {
  // Disabled tools alone do not disable the selector: it stays usable on a poll card or one with
  // exclusive content.
  const { disableTools, isPollCard, hasExclusiveContent } = LessonActiveCardStore
  const hasNoTool = !LessonToolStore.toolName
  useEffect(() => LessonToolStore.setToolName('Selector'), [])
  // A page may reset the store after its bar has come; the card then acts as under the selector.
  useEffect(() => void (hasNoTool && LessonToolStore.setToolName('Selector')), [hasNoTool])
  return (
    <LessonToolItem
      toolName="Selector"
      icon="p-icon-select"
      tooltip={lang.lessonTools.toolSelector}
      disabled={disableTools && !isPollCard && !hasExclusiveContent}
    />
  )
})

/** Shows the last pen that drew, and brings it back. */
export const ToolPen = observer(function ToolPen(_: LessonToolProps) {
  // The pen's own last mode is kept apart from the current one. After a highlighter and then the
  // eraser, this button still shows the highlighter and returns to it.
  const { penPenMode, penPenColor = '' } = LessonToolStore
  return (
    <ModeTool toolName="Pen" penMode={penPenMode} tooltip={penChoice(penPenMode).text} color={penPenColor}>
      {() => <PenSettings onTakeInHand={(mode) => takeInHand('Pen', mode)} />}
    </ModeTool>
  )
})

export function ToolEraser(props: Needs<'onCardEvent'>) {
  function clearInk(closePanel: () => void): void {
    // The card is read at the press, not at render, so the ink is cleared from the card active at
    // that moment. Without a card id the panel closes and nothing else happens.
    const { card } = LessonActiveCardStore
    closePanel()
    if (card?.id) clearCard(card, CLEAR_TYPES.SCRIBBLE, props)
  }
  return (
    <ModeTool toolName="Eraser" penMode={PEN_MODE.ERASER} tooltip={lang.lessonTools.toolEraser.tooltip}>
      {(close) => (
        <EraserSettings onTakeInHand={(mode) => takeInHand('Eraser', mode)} onClear={() => clearInk(close)} />
      )}
    </ModeTool>
  )
}

export const ToolFill = observer(function ToolFill(_: LessonToolProps) {
  const { toolName, fillColor, setFillColor } = LessonToolStore
  const { toolFill } = lang.lessonTools
  // The colour is shown on the button only while the fill tool is active, unlike the pen's, which
  // shows its colour at all times.
  return (
    <ModeTool toolName="Fill" tooltip={toolFill} color={toolName === 'Fill' ? fillColor : undefined}>
      {() => (
        <DropdownSection title={toolFill}>
          <LessonToolsColorPalette disableTransparent={false} selectedColor={fillColor} onColorPick={setFillColor} />
        </DropdownSection>
      )}
    </ModeTool>
  )
})

export const ToolTextRecognitionSelector = observer(function ToolTextRecognitionSelector(_: LessonToolProps) {
  const { hwrPenMode } = LessonToolStore
  const toolName = 'TextRecognitionSelector'
  // Where recognition is not available the tool leaves no button at all, rather than a disabled
  // one.
  if (!canRecognize()) return null
  return (
    <ModeTool toolName={toolName} penMode={hwrPenMode} tooltip={recognitionChoice(hwrPenMode).text}>
      {(close) => (
        <RecognitionModes
          onTakeInHand={(mode) => {
            // Picking a mode is all this panel is for, so it closes at once. The pen and eraser
            // panels stay open for further settings.
            close()
            takeInHand(toolName, mode)
          }}
        />
      )}
    </ModeTool>
  )
})

interface ModeToolProps {
  toolName: string
  /** The fill tool has none. */
  penMode?: PenMode
  tooltip: string
  color?: string
  children(closePanel: () => void): ReactNode
}

/** A split button, either half of which takes the tool in hand. The caret also opens its settings. */
const ModeTool = observer(function ModeTool({ toolName, penMode, tooltip, color, children }: ModeToolProps) {
  const { disableTools } = LessonActiveCardStore
  // A card that disables the tools also shuts an open panel, because usePanel is given the same
  // flag.
  const panel = usePanel(disableTools)
  const stripe = color ? showColor(color) : undefined
  function open(event?: MouseEvent): void {
    // The mode is set before the panel opens, so the settings come up for this tool and not for
    // the one used before. The event is passed on because it tells usePanel whether a key opened
    // it, and so where the focus goes.
    takeInHand(toolName, penMode)
    panel.show(event)
  }
  const button = (
    <LessonToolItem
      split
      {...{ toolName, tooltip }}
      icon={penMode ? ICONS[penMode] : 'p-icon-paint-bucket'}
      wrapperCls={stripe?.className}
      style={stripe?.style}
      disabled={disableTools}
      expanded={panel.showPanel}
      action={() => takeInHand(toolName, penMode)}
      onTopCaret={open}
    />
  )
  return <LessonToolPanel {...{ panel, button }}>{children(panel.hide)}</LessonToolPanel>
})

function takeInHand(toolName: string, penMode?: PenMode): void {
  // The fill tool passes no mode, so the current pen mode stays as it was while filling.
  if (penMode) LessonToolStore.setPenMode(penMode)
  activateTool(toolName)
}
