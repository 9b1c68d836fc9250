/*
 * Draws a button inside the `DnD` wrapper and shows the state of a drag as classes. The class name
 * is set after the caller's button props are spread, so it adds to the caller's own class instead
 * of being lost.
 */
import clsx from 'clsx'
import type { ComponentProps } from 'react'
import { DnD, type DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import type { Placeable } from '../usePlacing.ts'

interface TileProps extends Placeable, DnDState {
  button: ComponentProps<'button'>
  hasGrip: boolean
  children?: ComponentProps<'button'>['children']
}

/** A button that is dragged, or that something is dropped on. */
export const Tile = DnD(
  'AnswerOption',
  function Tile({ button, hasGrip, isDragging, isDroppable, children }: TileProps) {
    return (
      <button
        type="button"
        {...button}
        className={clsx(button.className, isDragging && 'is-dragging', isDroppable && 'is-goal')}
      >
        {children}
        {hasGrip && <span className="ov-grip p-icon-grip" aria-hidden="true" />}
      </button>
    )
  },
)
