/*
 * Draws the editor's toolbar and works out which buttons can be pressed, without changing the
 * rubric itself. On rendering, each grid command is tried on the current edit, and undefined
 * disables its button. A press hands the command function to `onCommand`, and the editor runs it
 * again for the real result. The other buttons follow flags from the owner and simply call their
 * handlers.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { deleteColumn, deleteRow, type Edit, insertColumn, insertRow } from '../model/editGrid.ts'
import type { RubricView } from '../model/Rubric.ts'

/**
 * Returns undefined where it can't apply. It must be free of side effects, as it also runs during
 * rendering just to see whether its button works.
 */
export type Command = (edit: Edit) => Edit | undefined

interface RubricToolbarProps {
  edit: Edit
  visibleViews: readonly RubricView[]
  /** The properties are open. */
  panel?: boolean
  canPrint?: boolean
  printing?: boolean
  isModified?: boolean
  onCommand: (command: Command) => void
  onViewDidChange: (views: RubricView[]) => void
  onRubricWillPrint: () => void
  onRubricDidUnlock: () => void
  onPanelDidOpen: () => void
  onRubricWillReset: () => void
}

/**
 * The name is the key of the tooltip, and its prefix "insert" marks a button as repeating.
 * `Date.now()` sits inside the arrow functions so that each run gets fresh temporary ids: a row of
 * three cells inserted at 1000 gets 1000, 1001 and 1002. The deletions are passed bare because the
 * editor recognises them by identity.
 */
const COMMAND_GROUPS: [name: string, icon: string, command: Command][][] = [
  [
    ['insertRowAbove', 'p-icon-insert-row-above', (edit) => insertRow(edit, 0, Date.now())],
    ['insertRowBelow', 'p-icon-insert-row-below', (edit) => insertRow(edit, 1, Date.now())],
    ['deleteRow', 'p-icon-delete-row', deleteRow],
  ],
  [
    ['insertColumnBefore', 'p-icon-insert-column-before', (edit) => insertColumn(edit, 0, Date.now())],
    ['insertColumnAfter', 'p-icon-insert-column-after', (edit) => insertColumn(edit, 1, Date.now())],
    ['deleteColumn', 'p-icon-delete-column', deleteColumn],
  ],
]

/**
 * In `both` the teacher comes first, and the editor treats the first view as the leading one for
 * focus and print.
 */
const VIEWS: Record<'teacher' | 'student' | 'both', RubricView[]> = {
  teacher: ['teacher'],
  student: ['student'],
  both: ['teacher', 'student'],
}

/** The commands of the rubric editor. The text tools of its cells come to stand in here too. */
export function RubricToolbar({
  edit,
  visibleViews,
  panel,
  canPrint,
  printing,
  isModified,
  ...handlers
}: RubricToolbarProps) {
  const { toolTips, views, properties } = lang.rubric.builder.toolbar
  // Widened so that a command's name, a plain string, can serve as key.
  const tips: Record<string, string> = toolTips
  // The pressed view is found by comparing joined names, such as "teacher,student", so the order
  // of the views matters as well as their presence. The unlock button passes `disabled={false}`
  // because buttons are disabled by default, and it is there only while the rubric is locked.
  return (
    <div className="ov-rubric-toolbar">
      {COMMAND_GROUPS.map((commands) => (
        <div key={commands[0]![0]} className="toolbar-button-group">
          {commands.map(([name, icon, command]) => (
            <RubricToolbarButton
              key={name}
              className={icon}
              toolTip={tips[name]}
              disabled={printing || !command(edit)}
              repeats={name.startsWith('insert')}
              onButtonDidClick={() => handlers.onCommand(command)}
            />
          ))}
        </div>
      ))}
      <div id="text-tool-container" />
      <fieldset className="ov-segmented" aria-label={lang.assignment.rubrics.views}>
        {Object.entries(VIEWS).map(([name, shown]) => (
          <button
            key={name}
            type="button"
            aria-pressed={shown.join() === visibleViews.join()}
            onClick={() => handlers.onViewDidChange(shown)}
          >
            {views[name as keyof typeof VIEWS]}
          </button>
        ))}
      </fieldset>
      <div className="toolbar-button-group">
        <RubricToolbarButton
          className="p-icon-lock"
          text={toolTips.unlock}
          hidden={!edit.rubric.usedInGradedAssignment}
          disabled={false}
          onButtonDidClick={handlers.onRubricDidUnlock}
        />
        <RubricToolbarButton
          className="p-icon-rotate-left"
          toolTip={properties.reset}
          disabled={!isModified}
          onButtonDidClick={handlers.onRubricWillReset}
        />
        <RubricToolbarButton
          className="p-icon-print"
          toolTip={toolTips.print}
          disabled={!canPrint || Boolean(printing)}
          onButtonDidClick={handlers.onRubricWillPrint}
        />
        <RubricToolbarButton
          className="p-icon-info-circle"
          toolTip={toolTips.toolbar}
          disabled={Boolean(panel)}
          onButtonDidClick={handlers.onPanelDidOpen}
        />
      </div>
    </div>
  )
}

interface RubricToolbarButtonProps {
  hidden?: boolean
  className?: string
  toolTip?: string
  /**
   * Shown beside the icon; without it the button gets the class for icons alone.
   */
  text?: string
  /**
   * Counts as true when left out, so a button has to be enabled explicitly.
   */
  disabled?: boolean
  /**
   * Ends up as `data-repeats`. False is turned into undefined, so that React leaves the attribute
   * out instead of writing "false".
   */
  repeats?: boolean
  onButtonDidClick: () => void
}

/** It leaves the caret in its cell. */
function RubricToolbarButton({
  hidden,
  className,
  toolTip,
  text,
  disabled = true,
  repeats,
  onButtonDidClick,
}: RubricToolbarButtonProps) {
  if (hidden) return null
  // Preventing the default of the mouse press stops the browser from moving focus to the button,
  // and the click still arrives. Without it the cell would lose its focus before the command runs.
  return (
    <button
      type="button"
      className={clsx('button button-tertiary', !text && 'mod-icon')}
      title={toolTip}
      aria-label={toolTip}
      disabled={disabled}
      data-repeats={repeats || undefined}
      onMouseDown={(event) => event.preventDefault()}
      onClick={onButtonDidClick}
    >
      <span className={className} aria-hidden />
      {text && <span>{text}</span>}
    </button>
  )
}
