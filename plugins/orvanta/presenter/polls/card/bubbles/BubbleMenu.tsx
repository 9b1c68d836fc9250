/*
 * Draws the menu of one bubble and keeps it beside that bubble. The step in CanvasState decides
 * what it shows: the poll chooser while a poll is picked or starting, otherwise a row of buttons,
 * with colours and a follow-up poll under them once the options are open. Choices go back to the
 * canvas, whose new state draws the menu again. Its place is set straight on the element after
 * each layout, since it depends on measured sizes.
 */
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LessonQuickPollPanel } from '../../choose/LessonQuickPollPanel.tsx'
import { IconButton } from '../../IconButton.tsx'
import type { CanvasState, Menu } from '../canvas/CanvasState.ts'
import { BUBBLE_TYPES, type BubbleRecord, DISPLAY_COLOR, hasPicture } from '../model/BubbleRecord.ts'

/**
 * In the card's own pixels, before any scaling of the page.
 */
const GAP = 12

interface MenuProps {
  canvas: CanvasState
  bubble: BubbleRecord
  menu: Menu
  isPreviewMode: boolean
  disableSecondaryPolls: boolean
}

/** What can be done with a bubble. It stands beside the canvas, so that it keeps its size and stays in sight. */
export const BubbleMenu = observer(function BubbleMenu(props: MenuProps) {
  const { canvas, bubble, menu } = props
  const element = useRef<HTMLDivElement>(null)
  // During a drag, or while a connection is drawn, the menu is only hidden. Its state stays, so it
  // can return beside the bubble's new place.
  const isDragged = canvas.dragged.has(bubble.id) || canvas.pin !== undefined
  // Without a dependency list this runs after every render, so another step or a moved bubble
  // places the menu anew. While it is hidden there is no element, and nothing is done.
  useLayoutEffect(() => {
    const [own, target] = [element.current, canvas.view.findBubble(bubble.id)]
    if (!own || !target) return undefined
    const place = () => placeBeside(own, target, canvas.view.covered.bottom)
    // The chooser changes its height by itself.
    const watch = new ResizeObserver(() => place())
    // The observer reports only later, so the first placing is done here, before the browser
    // paints.
    place()
    watch.observe(own)
    return () => watch.disconnect()
  })
  // Whoever opens it with a key goes on in it, and Escape leads back.
  useEffect(() => {
    // A bubble without visible focus was most likely pressed with a pointer, and the focus is then
    // left alone. Disabled buttons are passed over, as they can't take it.
    if (canvas.view.findBubble(bubble.id)?.matches(':focus-visible'))
      element.current?.querySelector<HTMLElement>('button:enabled')?.focus()
  }, [canvas, bubble.id])
  const handleKeyDown = ({ key }: KeyboardEvent) => {
    if (key !== 'Escape') return
    // The focus moves before the menu closes; otherwise it would be lost along with the button
    // that held it.
    canvas.view.findBubble(bubble.id)?.focus()
    canvas.closeMenu()
  }
  if (isDragged) return null
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: no control; Escape closes it wherever the focus is in it
    <div ref={element} className="bubble-menu" onKeyDown={handleKeyDown}>
      {menu.step === 'poll' || menu.step === 'starting' ? (
        <LessonQuickPollPanel
          wrapperCls="bubble-context-menu-poll-options"
          title={lang.pollingCard.startPollFromHere}
          showTopLevelBack
          isLoading={menu.step === 'starting'}
          failure={menu.failure}
          onClose={() => canvas.showMenuStep('context')}
          onStartPoll={(request) => canvas.handleStartPoll(bubble, request)}
        />
      ) : (
        <>
          <MenuButtons {...props} />
          {menu.step === 'context' && <ContextMenu {...props} />}
        </>
      )}
    </div>
  )
})

function MenuButtons({ canvas, bubble, menu, isPreviewMode }: MenuProps) {
  const { type, card, pollData, value } = bubble
  const texts = lang.presenter.pollCanvas
  // Text of nothing but spaces counts as none. A note without text, card or picture gets no
  // options, and so no poll can be started from it.
  const isBlankNote = type === BUBBLE_TYPES.TEACHER && !value?.text?.trim() && !card && !hasPicture(bubble)
  // Only a bubble that carries a poll's data is held back, and any status but 'STOPPED' does so, a
  // missing one too.
  const deleteIsDisabled = pollData !== undefined && pollData.status !== 'STOPPED'
  return (
    <div className="bubble-menu-buttons">
      {!isPreviewMode && !pollData && !isBlankNote && (
        <IconButton
          look="p-icon-ellipsis-h"
          label={texts.options}
          aria-expanded={menu.step === 'context'}
          onClick={() => canvas.onBubbleContextMenuTap(bubble)}
        />
      )}
      {(card || hasPicture(bubble)) && (
        <IconButton look="p-icon-expand" label={texts.preview} onClick={() => canvas.openPanel('preview', bubble)} />
      )}
      {!isPreviewMode && type !== BUBBLE_TYPES.POLL_CARD && (
        <IconButton
          look="caution p-icon-trash-o"
          label={texts.delete}
          title={deleteIsDisabled ? texts.deleteWhileRunning : texts.delete}
          disabled={deleteIsDisabled}
          onClick={() => canvas.onBubbleDelete(bubble)}
        />
      )}
    </div>
  )
}

function ContextMenu({ canvas, bubble, disableSecondaryPolls }: MenuProps) {
  const { colors } = lang.presenter.pollCanvas
  // A drawing has no card until it has been read. Until then it can be coloured, but no poll is
  // offered from it.
  const isUnread = bubble.type === BUBBLE_TYPES.CREATIVE_RESPONSE && !bubble.card
  return (
    <div className="bubble-context-menu">
      <div className="bubble-colors ov-buttons">
        {(Object.keys(DISPLAY_COLOR) as (keyof typeof DISPLAY_COLOR)[]).map((name) => (
          <button
            key={name}
            type="button"
            className={DISPLAY_COLOR[name] === bubble.color ? 'p-icon-check' : undefined}
            style={{ background: DISPLAY_COLOR[name] }}
            title={colors[name]}
            aria-label={colors[name]}
            aria-pressed={DISPLAY_COLOR[name] === bubble.color}
            onClick={() => canvas.onBubbleColorChange(bubble, DISPLAY_COLOR[name])}
          />
        ))}
      </div>
      {!disableSecondaryPolls && !isUnread && (
        <Button
          icon="p-icon-poll"
          text={lang.pollingCard.bubble.pollFromHere}
          action={() => canvas.showMenuStep('poll')}
        />
      )}
    </div>
  )
}

/** Above the bubble where there is room, else below it, and in any case inside the card. */
function placeBeside(menu: HTMLElement, bubble: HTMLElement, covered: number): void {
  const card = menu.parentElement!
  const [frame, box] = [card.getBoundingClientRect(), bubble.getBoundingClientRect()]
  // Rectangles are measured as they appear on the screen, offset sizes before scaling. A card 1920
  // wide that appears 960 wide gives 0.5, so 100 pixels on the screen are 200 in the card.
  const scale = frame.width / card.offsetWidth
  // With a card 1920 wide and a menu of 300 the room is 1620: a wanted 1700 becomes 1608, and -20
  // becomes 12. Where the room is too small for both gaps, the one at the left or top wins.
  const within = (wanted: number, room: number) => `${Math.max(GAP, Math.min(wanted, room - GAP))}px`
  // For a menu 100 high, a bubble that begins at 200 gives 88, so the menu goes above. One that
  // begins at 100 gives -12, and it goes below.
  const above = (box.top - frame.top) / scale - menu.offsetHeight - GAP
  const below = (box.bottom - frame.top) / scale + 2 * GAP
  const middle = (box.left + box.width / 2 - frame.left) / scale
  menu.style.left = within(middle - menu.offsetWidth / 2, card.offsetWidth - menu.offsetWidth)
  // What is covered at the bottom is taken off the room, so the menu ends above it. When neither
  // side has room, the limits win and the menu may lie over the bubble.
  menu.style.top = within(above >= GAP ? above : below, card.offsetHeight - covered - menu.offsetHeight)
}
