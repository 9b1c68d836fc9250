import clsx from 'clsx'
import { type ReactNode, type Ref, useEffect, useLayoutEffect, useRef } from 'react'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { Edges } from '#foundation/utils/geometry.ts'
import { CHOICE_LIST } from '../choices/CHOICE_LIST.ts'
import { isRightToLeft } from '../readingDirection.ts'
import { focusFirstEntry, handleMenuKey } from './menuKeys.ts'
import { mirrored, type Placement } from './placeDropdown.ts'

export interface PopoverMenuProps {
  ref?: Ref<HTMLDivElement>
  /** The box on the screen that the menu belongs to; asked again whenever the page moves. */
  anchor: () => Edges
  place: Placement
  className?: string
  /** Moves the focus to the first entry, as the keyboard's users expect. */
  focusFirst?: boolean
  /** Escape, Tab or the browser's Back was pressed. */
  onClose: () => void
  children: ReactNode
}

/**
 * A box that floats over everything else, dialogs too, beside its anchor.
 * Its owner decides when it is there; a press outside is the owner's matter.
 */
export function PopoverMenu({
  ref,
  anchor,
  place,
  className,
  focusFirst = false,
  onClose,
  children,
}: PopoverMenuProps) {
  const box = useRef<HTMLDivElement>(null)
  const latest = useRef({ anchor, place, onClose })
  useLayoutEffect(() => {
    latest.current = { anchor, place, onClose }
  })

  useLayoutEffect(() => {
    const element = box.current!
    // The top layer: neither an ancestor's edge nor a dialog's layer can hide the menu.
    element.showPopover?.()
    const update = () => position(element, latest.current.anchor(), latest.current.place)
    const updateUnlessInside = (event: Event) => element.contains(event.target as Node) || update()
    update()
    if (focusFirst) focusFirstEntry(element)
    let unfolded: Element[] = []
    const followContents = () => {
      const before = unfolded
      unfolded = [...element.querySelectorAll('.mod-submenu')]
      if (unfolded.length > 0)
        growDown(
          element,
          unfolded.find((one) => !before.includes(one)),
        )
      else update()
    }
    const contents = new ResizeObserver(followContents)
    for (const watched of [document.body, ...element.children]) contents.observe(watched)
    window.addEventListener('resize', update)
    document.addEventListener('scroll', updateUnlessInside, true)
    return () => {
      contents.disconnect()
      window.removeEventListener('resize', update)
      document.removeEventListener('scroll', updateUnlessInside, true)
    }
  }, [focusFirst])

  useEffect(() => AppRouter.addCover(() => latest.current.onClose()), [])

  useEffect(() => {
    const handleKeyDown = (event: KeyboardEvent) => {
      // An open list inside the menu takes its keys itself.
      if ((event.target as Element).closest(`.${CHOICE_LIST}, input[aria-expanded="true"]`)) return
      const menu = box.current!
      if (event.key === 'Tab') {
        // Tab leaves a list of entries, but walks through fields and buttons.
        if (menu.querySelector('[role="menu"]')) latest.current.onClose()
        return
      }
      if (event.key === 'Escape') latest.current.onClose()
      else if (!handleMenuKey(menu, event)) return
      // A dialog or a toolbar around the menu must not take the same key.
      event.preventDefault()
      event.stopPropagation()
    }
    document.addEventListener('keydown', handleKeyDown, true)
    return () => document.removeEventListener('keydown', handleKeyDown, true)
  }, [])

  const setBox = (element: HTMLDivElement | null) => {
    box.current = element
    if (typeof ref === 'function') ref(element)
    else if (ref) ref.current = element
  }
  return (
    <div ref={setBox} popover="manual" className={clsx('ov-popover-menu', className)}>
      {children}
    </div>
  )
}

/** A sub-menu unfolds under the finger: the menu stays where it is, and scrolls only as far as the new entries need. */
function growDown(element: HTMLElement, unfolded?: Element): void {
  const { scrollTop } = element
  element.style.height = 'auto'
  const room = document.documentElement.clientHeight - element.getBoundingClientRect().top
  element.style.height = `${Math.min(element.scrollHeight, room)}px`
  element.scrollTop = scrollTop
  unfolded?.scrollIntoView({ block: 'nearest' })
}

function position(element: HTMLElement, anchor: Edges, place: Placement): void {
  const { scrollTop } = element
  Object.assign(element.style, { width: 'max-content', height: 'auto', top: '0', left: '0' })
  const page = { width: document.documentElement.clientWidth, height: document.documentElement.clientHeight }
  const box = element.getBoundingClientRect()
  const natural = { width: Math.ceil(box.width), height: element.scrollHeight }
  const turned = isRightToLeft(element) ? mirrored(place) : place
  const { top, left, width, height } = turned(anchor, natural, page)
  // Without a top layer the menu lies in the page, and counts from whatever has been moved around it.
  const start = 'showPopover' in element ? { x: 0, y: 0 } : box
  Object.assign(element.style, { top: `${top - start.y}px`, left: `${left - start.x}px` })
  Object.assign(element.style, { width: `${width}px`, height: `${height}px` })
  element.scrollTop = scrollTop
}
