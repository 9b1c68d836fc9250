/*
 * Draws a button beside a component's box on the stage and shows that component's menu in a portal
 * on the page's body. The menu opens either by a click on the button or by a menu request that
 * carries this component's id; both ways run through the same click handler. The handler stores a
 * place, which mounts the menu, and then opens it through its ref. A choice clears the place,
 * which unmounts the menu, and hands the action on.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { createPortal, flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import type { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { boxAround, type Point } from '../../geometry/Point.ts'
import type { Transform } from '../../geometry/Transform.ts'
import { ANCHOR_COLOR, HIT_SIZE } from '../anchors/InteractionAnchor.tsx'
import { StageButton } from '../anchors/StageButton.tsx'
import type { ControlProps, MenuRequest } from '../interaction.ts'
import { ComponentContextMenu } from './ComponentContextMenu.tsx'

export interface ComponentContextMenuWrapperProps extends ControlProps {
  /** The control's box, in the stage's pixels. */
  box: Transform
}

/** The button beside a control that opens the component's menu. The menu lies outside the card, never cut or scaled. */
export function ComponentContextMenuWrapper(props: ComponentContextMenuWrapperProps) {
  const { model, inBuilder, interactionMode, selectedComponents, hideAnchors, menuRequest } = props
  const { onContextMenuAction, onModeChange } = props
  const handle = useRef<SVGGElement>(null)
  const menu = useRef<DropdownButton>(null)
  const [place, setPlace] = useState<{ top: number; left: number }>()

  // An effect event reads the props of the latest render, so the effect below need not depend on
  // them and runs again just for a new request or another component.
  const openAt = useEffectEvent((request: MenuRequest) =>
    handleContextMenuClick({ type: 'contextmenu', detail: 1, ...request }),
  )
  useEffect(() => {
    // Read when the microtask runs, not when it is queued: a cleanup in between sets it to false
    // and so cancels the opening.
    let isWanted = menuRequest?.id === model.id
    // Not while React still draws the frame.
    queueMicrotask(() => menuRequest && isWanted && openAt(menuRequest))
    return () => {
      isWanted = false
    }
  }, [menuRequest, model.id])

  function handleContextMenuClick(event: { type: string; detail: number }): void {
    const { bottom, left } = handle.current!.getBoundingClientRect()
    // Without the flush the state would change after this handler, and on a first opening the
    // menu's ref would still be null in the next line. The rectangle is in the viewport's pixels,
    // whatever the card's scale.
    flushSync(() => setPlace({ top: bottom, left }))
    menu.current?.toggleDropdown(true, event)
  }

  function handleMenuSelect(action: string): void {
    setPlace(undefined)
    onContextMenuAction?.(action, onModeChange)
  }

  return (
    <>
      <StageButton
        ref={handle}
        {...placeButton(props)}
        anchorRole="context-menu-anchor"
        label={lang.core.cardComponent.contextMenu}
        hidden={hideAnchors}
        opensMenu
        onClick={handleContextMenuClick}
      >
        <circle r={14} fill={ANCHOR_COLOR} stroke="#fff" strokeWidth={2} />
        <path d="M0 -6v0M0 0v0M0 6v0" stroke="#fff" strokeWidth={3.5} strokeLinecap="round" />
      </StageButton>
      {place &&
        createPortal(
          <div className="component-context-menu-wrapper" style={place}>
            <ComponentContextMenu
              ref={menu}
              {...{ model, inBuilder, interactionMode, selectedComponents }}
              onSelect={handleMenuSelect}
            />
          </div>,
          document.body,
        )}
    </>
  )
}

/** Beside the box and clear of its handles, on whichever side the card has room; inside a box that fills the card. */
function placeButton({ box, scaleFactor, width = 800, height = 600 }: ComponentContextMenuWrapperProps): Point {
  const { left, top, width: span } = boxAround(box.corners)
  const [room, gap] = [width * scaleFactor, HIT_SIZE + 4]
  // The right side is tried first, then the left; the centre must stay half a hit size within the
  // card. Were HIT_SIZE 20, a box from 700 to 790 on a card 800 wide at scale 1 would ask for 814,
  // which is past 790, and so get 676.
  const beside = [left + span + gap, left - gap].find((x) => x >= HIT_SIZE / 2 && x <= room - HIT_SIZE / 2)
  const y = Math.max(top, 0) + (beside === undefined ? gap : HIT_SIZE / 2)
  // With no room on either side the button goes inside the right edge, measured from the card's
  // edge where the box reaches past it.
  return { x: beside ?? Math.min(left + span, room) - gap, y: Math.min(y, height * scaleFactor - HIT_SIZE / 2) }
}
