/*
 * These tools put ready-made content on the active card, either a new text box at one press or an
 * entry picked from a panel of registered tools. Both end in ToolEvents, which is given the
 * handler from the props. The panel's entries are built from the registry at each render, and a
 * picked one is made asynchronously before it is added.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { LessonActiveCardStore } from '#lesson/commands/lessonToolStores.ts'
import { type EditHandler, showRefusal } from '#lesson/commands/sendEdit.ts'
import { ToolEvents } from '#lesson/commands/ToolEvents.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { newTextBox } from '../bar/text/newTextBox.ts'
import { askBeforeReplacing } from '../toolbox/askBeforeReplacing.ts'
import { ToolboxRegistry } from '../toolbox/ToolboxRegistry.ts'
import type { ToolboxRegistration } from '../toolbox/toolboxEntries.ts'
import { LessonToolButton } from './frame/LessonToolButton.tsx'
import { LessonToolPanel, usePanel } from './frame/LessonToolPanel.tsx'
import { type Command, PanelMenu } from './frame/PanelMenu.tsx'
import type { Needs } from './frame/ToolBar.tsx'

export const ToolQuickText = observer(function ToolQuickText({ onComponentEvent }: Needs<'onComponentEvent'>) {
  const { disableTools, card } = LessonActiveCardStore
  function addText(): void {
    EditorStateStore.blurCurrentEditor()
    if (card) ToolEvents.createComponent(onComponentEvent, newTextBox(card))
  }
  return (
    <LessonToolButton
      icon="p-icon-text"
      tooltip={lang.lessonTools.toolQuickText}
      disabled={disableTools}
      action={addText}
    />
  )
})

/** The instruments, the calculator and the covers. */
export const ToolBox = observer(function ToolBox(props: Needs<'onComponentEvent'> & { showWidgets?: boolean }) {
  const { disableTools, card } = LessonActiveCardStore
  const panel = usePanel(disableTools)
  const commands = ToolboxRegistry.getTools()
    .filter((Tool) => Tool.shouldDisplay({ isPresenter: !props.showWidgets }))
    .map((Tool): Command => {
      // The registered class is instantiated by hand just to read its props and its disabled
      // state. React never mounts this instance, so nothing may count on its lifecycle methods.
      const entry = new Tool({ ...Tool.defaultProps, selectedCard: card })
      const { iconCls = '', text = '', config } = entry.props
      // An entry without a config does nothing when chosen. A failure of the insertion ends in
      // showRefusal, as otherwise the rejected promise would go unhandled.
      const action = () =>
        config && askBeforeReplacing(config, card, () => insert(config, props.onComponentEvent).catch(showRefusal))
      return { icon: iconCls, tooltip: text, disabled: entry.getButtonProps().disabled, action }
    })
  const button = (
    <LessonToolButton
      onTopCaret
      icon="p-icon-tool-box"
      tooltip={lang.lessonTools.toolBox.tooltip}
      disabled={disableTools}
      expanded={panel.showPanel}
      action={panel.show}
    />
  )
  return (
    <LessonToolPanel {...{ panel, button }} wrapperCls="ov-lesson-tools-box">
      <PanelMenu commands={commands} onDidChoose={panel.hide} />
    </LessonToolPanel>
  )
})

async function insert(tool: ToolboxRegistration, emit: EditHandler): Promise<void> {
  // The card is read once, before the wait, so the component is made for the card that was active
  // when the insertion began.
  const { card } = LessonActiveCardStore
  if (!card || tool.id === TOOL_NAME.WIDGETS) return
  const made = await ToolboxRegistry.make(tool, card)
  // When the registry names a current component, that one is updated to the made one; otherwise
  // the made one is added as new.
  if (made.currentComponent) ToolEvents.updateComponents(emit, [made.currentComponent], [made.component])
  else ToolEvents.createComponent(emit, made.component)
}
