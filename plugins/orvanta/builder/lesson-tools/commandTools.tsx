/*
 * Holds the tools that need little more than a button, a slider, a switch or a menu. The command
 * buttons and the learner's menu take their look and action from `COMMANDS`, so a command behaves
 * the same in both. The menus collect a list of commands and leave opening and closing to one
 * shared `Menu`. What the page supports is told by which handlers it passes: a page command
 * without one is left out.
 */
import { observer } from 'mobx-react-lite'
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonActiveCardStore, LessonSessionStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ToggleSwitch } from '#ui-kit/elements/ToggleSwitch.tsx'
import { ToolSlider } from '../bar/base/dropdownParts.tsx'
import { captureReceived } from './camera/captureReceived.ts'
import { choosePhoto } from './camera/choosePhoto.ts'
import { COMMANDS } from './commands.ts'
import { LessonToolButton } from './frame/LessonToolButton.tsx'
import { LessonToolPanel, usePanel } from './frame/LessonToolPanel.tsx'
import { type Command, PanelMenu } from './frame/PanelMenu.tsx'
import type { LessonToolProps, Needs } from './frame/ToolBar.tsx'

/**
 * The command is built anew while rendering, inside the observer, so a change in the observable
 * state it reads renders the button again.
 */
const CommandTool = observer(function CommandTool({
  name,
  ...props
}: LessonToolProps & { name: keyof typeof COMMANDS }) {
  return <LessonToolButton {...COMMANDS[name](props)} />
})

export const ToolNavPrevious = (props: LessonToolProps) => <CommandTool {...props} name="previous" />
export const ToolNavNext = (props: LessonToolProps) => <CommandTool {...props} name="next" />
export const ToolUndo = (props: LessonToolProps) => <CommandTool {...props} name="undo" />
export const ToolRedo = (props: LessonToolProps) => <CommandTool {...props} name="redo" />
/**
 * The component and its command can differ in name: this one runs `restore`, `ToolComponentDelete`
 * runs `remove` and `ToolZoomReset` runs `resetView`. The key of `COMMANDS` is what counts.
 */
export const ToolCardReset = (props: LessonToolProps) => <CommandTool {...props} name="restore" />
export const ToolComponentDelete = (props: LessonToolProps) => <CommandTool {...props} name="remove" />
export const ToolCarousel = (props: LessonToolProps) => <CommandTool {...props} name="carousel" />
export const ToolZoomReset = (props: LessonToolProps) => <CommandTool {...props} name="resetView" />
export const ToolExit = (props: LessonToolProps) => <CommandTool {...props} name="exit" />

export const ToolZoom = observer(function ToolZoom(_: LessonToolProps) {
  const { tooltip } = lang.lessonTools.toolZoom
  // The canvas of a polling card has a scale of its own, and the next card would get the zoom.
  const disabled = LessonActiveCardStore.isSegmentCard || LessonActiveCardStore.isPollCard
  const panel = usePanel(disabled)
  // Marks the zoom as overridden along with setting it. The value is a percentage, from 25 to 400
  // on the slider, which stands at 100 while the store has none.
  function zoomTo(percent: number): void {
    LessonToolStore.setZoomOverride(true)
    LessonToolStore.setZoom(percent)
  }
  const look = { tooltip, disabled, icon: 'p-icon-search-plus', expanded: panel.showPanel }
  return (
    <LessonToolPanel panel={panel} button={<LessonToolButton {...look} onTopCaret action={panel.show} />}>
      <ToolSlider title={tooltip} min={25} max={400} value={LessonToolStore.zoom ?? 100} onChange={zoomTo} />
    </LessonToolPanel>
  )
})

/** Whether a polling card names who has answered. */
export const ToolToggleNames = observer(function ToolToggleNames(_: LessonToolProps) {
  // Ties the visible label to the switch for screen readers, with an id that stays unique if the
  // tool is shown twice.
  const id = useId()
  const { showNames, setShowNames } = LessonSessionStore
  return (
    <div className="ov-lesson-tools-toggle">
      <ToggleSwitch
        ariaLabelledBy={id}
        checked={showNames}
        disabled={!LessonActiveCardStore.isPollCard}
        onChange={() => setShowNames(!showNames)}
      />
      <span id={id} className="toggle-label">
        {lang.lessonTools.toggleNames}
      </span>
    </div>
  )
})

/**
 * Passes on no `onExport`, so this menu has at most Open and Exit, while the learner's menu can
 * also offer the export.
 */
export function ToolMenu({ onOpen, onExit }: LessonToolProps) {
  return <Menu commands={pageCommands({ onOpen, onExit })} />
}

/** The phone's own camera, or a picture from its files. */
export const ToolPhoneCamera = observer(function ToolPhoneCamera({
  onComponentEvent,
  isPoll,
}: Needs<'onComponentEvent'> & { isPoll?: boolean }) {
  // `choosePhoto` gives undefined both when nothing is chosen and when the file is unreadable,
  // which it reports itself. The empty string then makes `captureReceived` do nothing.
  return (
    <LessonToolButton
      icon="p-icon-camera"
      tooltip={lang.lessonTools.toolCamera.tooltip}
      disabled={LessonActiveCardStore.disableTools}
      action={async () => captureReceived((await choosePhoto()) ?? '', onComponentEvent, isPoll)}
    />
  )
})

/** What a phone's bars have no room for. */
export const ToolLearnerMenu = observer(function ToolLearnerMenu(props: LessonToolProps) {
  // Restore and remove are built here, inside the observer, because `Menu` is none and would not
  // notice a change in the state they read.
  return <Menu commands={[COMMANDS.restore(props), COMMANDS.remove(props), ...pageCommands(props)]} />
})

/**
 * Choosing a command hides the panel through `onDidChoose`, so the commands themselves need not
 * know of it.
 */
function Menu({ commands }: { commands: Command[] }) {
  const panel = usePanel()
  const look = { icon: 'p-icon-navicon', tooltip: lang.lessonTools.toolMenu.tooltip, expanded: panel.showPanel }
  const button = <LessonToolButton {...look} action={panel.show} />
  return (
    <LessonToolPanel {...{ panel, button }} left wrapperCls="ov-lesson-tools-menu">
      <PanelMenu commands={commands} onDidChoose={panel.hide} />
    </LessonToolPanel>
  )
}

/** Those of Open, Save as Lesson and Exit that the page offers. */
function pageCommands({ onOpen, onExport, onExit }: LessonToolProps): Command[] {
  const texts = lang.lessonTools.toolMenu
  // An entry whose handler is undefined becomes an empty list and vanishes: with only `onExit`
  // given, one command is left. This also narrows the type, so `action` is certain to be set in
  // the result.
  return [
    { icon: 'p-icon-folder', tooltip: texts.open, action: onOpen },
    { icon: 'p-icon-resource-icon-lesson', tooltip: texts.export, action: onExport },
    { icon: 'p-icon-sign-out', tooltip: texts.exit, action: onExit },
  ].flatMap(({ action, ...look }) => (action ? [{ ...look, action }] : []))
}
