import { INTERACTION_MODES, type InteractionMode } from '../card/modes.ts'
import { isTouchEvent, type PointerRecord, pointerRecordsOf } from './createPointerEvents.ts'
import { isTyping, type StageInteraction } from './StageInteraction.ts'

/**
 * What works by itself inside a component: a press there neither selects nor drags. What acts at its press is none of them:
 * the browser would repeat a tap as a mouse's, on the card to which it has led by then.
 */
const OWN_CONTROLS =
  'a[href], button, [role="button"]:not(.ignore-touch), input, select, textarea, audio, video[controls], [contenteditable="true"], .activity-player'

/** In these a press on a component has a meaning of its own. */
const OWN_MODES: InteractionMode[] = [INTERACTION_MODES.FILL, INTERACTION_MODES.ACTION]

/**
 * Hears the presses on a card's components and background. One listener serves them all, and the browser itself finds
 * which lies on top.
 */
export function listenToPresses(card: Element, layer: Element, interaction: StageInteraction): () => void {
  /** Tells whether the press was taken. */
  function take(target: Element, press: PointerRecord): boolean {
    const { interactionMode } = interaction.props
    if (interactionMode && OWN_MODES.includes(interactionMode)) return false
    if (target === card || target.closest('.should-create-selection-rect')) {
      if (interaction.isOnlyRead) return false
      interaction.pressBackground(press)
      return true
    }
    const component = interaction.find(componentIdOf(target))
    if (!component || !interaction.isSelectable(interaction.wholeOf(component))) return false
    return interaction.pressComponent(component, press)
  }

  function handlePress(event: Event): void {
    const { target } = event
    interaction.setMenuRequest(undefined)
    if (isTouchEvent(event) && interaction.takeSecondFinger(event.changedTouches.length)) {
      // A handle beneath it would begin a drag.
      event.stopPropagation()
      return
    }
    if (!(target instanceof Element)) return
    const typed = isTouchEvent(event) && isTyping(event) && interaction.find(componentIdOf(target))
    if (typed) for (const press of pointerRecordsOf(event)) interaction.pressTyped(typed, press)
    if (target.closest(OWN_CONTROLS)) return
    const isTaken = layer.contains(target) || pointerRecordsOf(event).some((press) => take(target, press))
    // The page mustn't scroll under the finger, nor the browser repeat the tap as a mouse's.
    if (isTaken && isTouchEvent(event) && event.cancelable) event.preventDefault()
  }

  /** The right button opens the menu of what lies under it, inside a frame too. */
  function handleMenuPress({ target, clientX, clientY }: MouseEvent): void {
    const { contextMenuEnable, annotateEnable, interactionMode } = interaction.props
    const isSelecting =
      contextMenuEnable && !annotateEnable && !(interactionMode && OWN_MODES.includes(interactionMode))
    if (!isSelecting || !(target instanceof Element) || target.closest(OWN_CONTROLS)) return
    const beneath = [target, ...document.elementsFromPoint(clientX, clientY)]
    const component = interaction.find(beneath.map(componentIdOf).find(Boolean))
    if (component && interaction.isSelectable(interaction.wholeOf(component)))
      interaction.openMenu(component, { clientX, clientY })
  }

  /** Beside a handle only a finger has it: a mouse's press is told again, to what is seen there. */
  function pressWhatIsSeen(press: MouseEvent): void {
    const { target, clientX, clientY } = press
    if (!(target instanceof Element) || !layer.contains(target) || !isForFingers(target)) return
    press.stopImmediatePropagation()
    const seen = document.elementsFromPoint(clientX, clientY).find((element) => !isForFingers(element))
    if (seen?.dispatchEvent(new MouseEvent(press.type, press)) === false) press.preventDefault()
  }

  const listening = new AbortController()
  // Before anybody on the page hears of it.
  window.addEventListener('mousedown', pressWhatIsSeen, { capture: true, signal: listening.signal })
  for (const type of ['mousedown', 'touchstart']) {
    card.addEventListener(type, handlePress, { passive: false, signal: listening.signal })
  }
  card.addEventListener('contextmenu', (event) => handleMenuPress(event as MouseEvent), { signal: listening.signal })
  return () => listening.abort()
}

/** Whether it is what a finger hits beside a handle. */
export const isForFingers = (element: Element) => element.hasAttribute('data-for-fingers')

export function componentIdOf(element: Element): string | undefined {
  return element.closest('[data-component-id]')?.getAttribute('data-component-id') ?? undefined
}
