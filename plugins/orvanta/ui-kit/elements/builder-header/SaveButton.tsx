/*
 * Draws a save button that can be pressed only while there are changes; whether there are any is
 * up to the owner, as the button keeps no state.
 */
import clsx from 'clsx'
import { type MouseEvent, memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'

export interface SaveButtonProps {
  /** There is something to save. */
  isModified?: boolean
  text?: string
  buttonCls?: string
  wrapperCls?: string
  hidden?: boolean
  /** Read by the header around it. */
  layoutRole?: string
  onButtonDidClick?: (event: MouseEvent) => unknown
}

export const SaveButton = memo(function SaveButton({
  isModified = false,
  text = '',
  buttonCls = 'save',
  wrapperCls = '',
  hidden = false,
  onButtonDidClick,
}: SaveButtonProps) {
  // An empty `text` falls back to the "unsaved" label, even while the button is disabled, so an
  // owner with nothing to save should pass its own text.
  return (
    <span className={wrapperCls} hidden={hidden}>
      <button
        type="button"
        className={clsx(buttonCls, 'button button-tertiary light')}
        disabled={!isModified}
        onClick={(event) => onButtonDidClick?.(event)}
      >
        {text || lang.core.header.unsaved}
      </button>
    </span>
  )
})
