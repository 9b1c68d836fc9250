import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { PopoverMenu } from '#ui-kit/elements/buttons/PopoverMenu.tsx'
import { placeDropdown } from '#ui-kit/elements/buttons/placeDropdown.ts'
import { watchOutsidePresses } from '#ui-kit/elements/buttons/watchPresses.ts'

interface FloatingMenuProps {
  /** The button that opened it, and closes it again. */
  target: HTMLElement
  className?: string
  onClose: () => void
  children: ReactNode
}

/** Floats beside a button until something else is pressed. */
export function FloatingMenu({ target, className, onClose, children }: FloatingMenuProps) {
  const box = useRef<HTMLDivElement>(null)
  useEffect(() =>
    watchOutsidePresses(
      () => box.current,
      (pressed) => target.contains(pressed) || onClose(),
    ),
  )
  // Whoever closes it or chooses by keyboard goes on at the button.
  useLayoutEffect(() => () => void (box.current?.contains(document.activeElement) && target.focus()), [target])
  return (
    <PopoverMenu
      ref={box}
      className={className}
      anchor={() => target.getBoundingClientRect()}
      place={placeDropdown}
      focusFirst={target.matches(':focus-visible')}
      onClose={onClose}
    >
      {children}
    </PopoverMenu>
  )
}
