import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { turnAround } from '../../focus/turnAround.ts'
import type { LegacyView } from '../core/LegacyView.tsx'
import { watchPageClicks } from '../core/watchPageClicks.ts'

/** A panel as the stack of prompted panels sees it. */
export type StackedPanel = LegacyView & {
  /** Clicks outside don't concern it. */
  __promptModal?: boolean
  _avatarComponentContainer?: unknown
  allowContainers?: string
  onBlur?: () => unknown
  /** Closes the panel, once what is unsaved in it has been given up. */
  confirmCancel?: () => unknown
}

/** Dialogs that stand over the page. While one is open, clicks are its matter. */
const DIALOGS = '.ov-base-modal-underlay, .modal-window-box'

/** Whether the press at hand began beside an open list. A finger's closes that before its click comes. */
let closesList = false

/** What a click means for the panel on top: it passes, does nothing at all, or leaves the panel. */
export function judgeClick(target: Element, panel: StackedPanel | undefined): 'pass' | 'cancel' | 'leave' {
  if (panel?.__promptModal || panel?._avatarComponentContainer) return 'pass'
  const siblings = [...(target.parentElement?.children ?? [])]
  if ([target, ...siblings].some((element) => element.matches('input'))) return 'pass'
  if (!panel?.element || !target.isConnected) return 'cancel'
  if (panel.element.contains(target) || (panel.allowContainers && target.closest(panel.allowContainers))) {
    // Labels, links and the buttons of forms inside do their own work.
    return target.closest('a[href="#"]') ? 'cancel' : 'pass'
  }
  if (target.closest('.dropdown-menu, .uploads-window, .ov-press-catcher')) return 'cancel'
  // A list opens under the mouse while its button is still held, so that the click which opens it lands on the page.
  return isDialogOpen() || closesList || isListOpen() ? 'pass' : 'leave'
}

/**
 * Lets clicks outside, Escape and the browser's Back leave the panel, from a moment after it was opened. Tab stays in it:
 * the page behind it is masked.
 */
export function watchPanel(panel: StackedPanel, onClick: (event: MouseEvent) => void): () => void {
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.defaultPrevented || isDialogOpen()) return
    if (event.key === 'Escape') wayOutOf(panel)?.()
    if (panel.element) turnAround(event, panel.element)
  }
  const handlePointerDown = () => {
    closesList = isListOpen()
  }
  const endClicks = watchPageClicks(onClick)
  const uncover = leaveByBack(panel)
  document.body.addEventListener('keydown', handleKeyDown)
  document.addEventListener('pointerdown', handlePointerDown, true)
  return () => {
    endClicks()
    uncover?.()
    document.body.removeEventListener('keydown', handleKeyDown)
    document.removeEventListener('pointerdown', handlePointerDown, true)
  }
}

export function leaveByBack(panel: StackedPanel): (() => void) | undefined {
  const leave = wayOutOf(panel)
  return leave && AppRouter.addCover(leave)
}

/** Escape and Back are pressed on purpose, and close also what a click outside leaves open. */
function wayOutOf(panel: StackedPanel): (() => void) | undefined {
  const leave = panel.confirmCancel ?? panel.onBlur
  return leave && !panel.__promptModal ? () => void leave.call(panel) : undefined
}

function isListOpen(): boolean {
  return document.querySelector(`.${CHOICE_LIST}`) !== null
}

function isDialogOpen(): boolean {
  return [...document.querySelectorAll(DIALOGS)].some((dialog) => dialog.getClientRects().length > 0)
}
