import './lesson-tools.css'
import clsx from 'clsx'
import type { CSSProperties, MouseEvent, ReactNode } from 'react'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { keepFocus } from '../../bar/base/ToolItem.tsx'

type Action = (event?: MouseEvent) => unknown

export interface LessonToolButtonProps {
  icon?: string
  /** Also its name for screen readers. */
  tooltip: string
  action?: Action
  disabled?: boolean
  /** A quick second press counts too, as for the next card. */
  repeats?: boolean
  /** It is the active tool. Left out by a button that never is. */
  sticky?: boolean
  stickyCls?: string
  wrapperCls?: string
  style?: CSSProperties
  /** The panel's opener is a button of its own, whose action the caret is. */
  split?: boolean
  onTopCaret?: boolean | Action
  onBottomCaret?: boolean | Action
  /** Whether its panel is open, if it has one. */
  expanded?: boolean
  children?: ReactNode
}

export function LessonToolButton(props: LessonToolButtonProps) {
  const { icon, tooltip, action, disabled, sticky, stickyCls, wrapperCls, style, split, onTopCaret, expanded } = props
  const caret = onTopCaret || props.onBottomCaret
  const caretIcon = onTopCaret ? 'p-icon-caret-up' : 'p-icon-caret-down'
  const isActive = sticky && !disabled
  const opener = { 'aria-haspopup': true, 'aria-expanded': expanded }
  const main = (
    <button
      type="button"
      className={clsx(BUTTON, 'tool-item', icon, wrapperCls, isActive && ['buttonSticky', stickyCls])}
      title={tooltip}
      aria-label={tooltip}
      aria-pressed={isActive}
      {...(!split && expanded !== undefined && opener)}
      {...{ style, disabled }}
      data-repeats={props.repeats}
      onMouseDown={keepFocus}
      onClick={action}
    >
      {split
        ? props.children
        : caret && <span className={clsx(caretIcon, onTopCaret ? 'buttonTopCaret' : 'buttonBottomCaret')} />}
    </button>
  )
  if (!split) return main
  return (
    <div className={clsx('ov-lesson-tools-panel-anchor-inner', onTopCaret && 'mod-top')}>
      {main}
      <button
        type="button"
        className={clsx(BUTTON, 'buttonSplitCaret', caretIcon)}
        title={lang.tools.options}
        aria-label={labelledText(tooltip, lang.tools.options)}
        {...opener}
        disabled={disabled}
        onMouseDown={keepFocus}
        onClick={typeof caret === 'function' ? caret : undefined}
      />
    </div>
  )
}

const BUTTON = 'toolbar-button ov-lesson-tools-button'
