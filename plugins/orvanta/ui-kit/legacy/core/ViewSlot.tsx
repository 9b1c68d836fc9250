import { useLayoutEffect, useRef, useState } from 'react'
import { Outlet, OutletViews, setOutlet } from './drawing.tsx'

interface ViewSlotProps {
  className?: string
  /** Called once with the element that older views are rendered into; what it gives back ends them. */
  onMount: (element: HTMLElement) => () => void
}

/** A place for older views in a newer screen, which they become a part of. */
export function ViewSlot({ className, onMount }: ViewSlotProps) {
  const [outlet] = useState(() => new Outlet())
  const element = useRef<HTMLDivElement>(null)
  const mount = useRef(onMount)
  useLayoutEffect(() => {
    setOutlet(element.current!, outlet)
    return mount.current(element.current!)
  }, [outlet])
  return (
    <>
      <div ref={element} className={className} />
      <OutletViews outlet={outlet} />
    </>
  )
}
