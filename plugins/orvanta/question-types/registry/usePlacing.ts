import { type KeyboardEvent, useId, useState } from 'react'
import type { DnDElement } from '#ui-kit/controls/dnd/DnD.tsx'

/** What a draggable component says about itself. */
export interface Placeable {
  /** Things are only dropped on others of their own group. */
  group: string
  item: number
}

/**
 * Putting one thing on another, by dragging or by pressing first the thing and then its place; a keyboard presses too.
 * `onPlace` answers false where it makes no sense, and the second thing is picked up instead.
 */
export function usePlacing(onPlace: (item: number, target: number) => unknown) {
  const group = useId()
  const [picked, setPicked] = useState<number>()
  return {
    picked,
    /** An arrow key has moved a thing: if it was picked up, it still is. */
    follow: (item: number, target: number) => setPicked(picked === item ? target : undefined),
    /** For a component made with `DnD`. */
    dragging: (item: number) => ({
      group,
      item,
      canReceiveDrop: ({ props }: DnDElement<Placeable>) => props.group === group,
      onDrop: (_: unknown, target: DnDElement<Placeable>) => {
        setPicked(undefined)
        onPlace(item, target.props.item)
      },
    }),
    /** For its button. */
    pressing: (item: number) => ({
      'aria-pressed': picked === item,
      onClick: () => {
        const isDone = picked === item || (picked !== undefined && onPlace(picked, item) !== false)
        setPicked(isDone ? undefined : item)
      },
      onKeyDown: (event: KeyboardEvent) => {
        if (event.key !== 'Escape' || picked === undefined) return
        event.stopPropagation()
        setPicked(undefined)
      },
    }),
  }
}
