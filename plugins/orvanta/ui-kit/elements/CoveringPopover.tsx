import { type Ref, useCallback, useContext, useEffect, useState } from 'react'
import { OverlayTriggerStateContext, Popover, type PopoverProps } from 'react-aria-components'
import { isSecondPress } from '#foundation/events/countPresses.ts'
import { useCover } from '#foundation/routing/useCover.ts'

interface CoveringPopoverProps extends PopoverProps {
  /** Called when the box comes and goes. */
  ref?: (box: HTMLElement | null) => void
}

/** A box beside the control that opens it. The browser's Back closes it, as a press outside does. */
export function CoveringPopover({ ref, ...props }: CoveringPopoverProps) {
  const trigger = useContext(OverlayTriggerStateContext)
  // A choice also draws its list unseen, to know the entries. Around that copy the trigger is another one, such as a dialog's.
  const [isShown, setIsShown] = useState(false)
  const isOpen = isShown && Boolean(trigger?.isOpen)
  useCover(isOpen, () => trigger?.close())
  useEffect(() => (isOpen ? keepFocusOnBack() : undefined), [isOpen])
  const box: Ref<HTMLElement> = useCallback(
    (element: HTMLElement | null) => {
      setIsShown(element !== null)
      ref?.(element)
    },
    [ref],
  )
  return <Popover shouldCloseOnInteractOutside={() => !isSecondPress()} {...props} ref={box} />
}

/** A mouse's Back button takes the focus first. A field would close its list then, and Back leave the page. */
function keepFocusOnBack(): () => void {
  const handleMouseDown = (event: MouseEvent) => {
    if (event.button === 3) event.preventDefault()
  }
  document.addEventListener('mousedown', handleMouseDown, true)
  return () => document.removeEventListener('mousedown', handleMouseDown, true)
}
