import { INTERACTION_MODES } from '../card/modes.ts'
import { CAPTURE_ID } from '../keyboard/shortcuts.ts'
import type { StageInteraction } from './StageInteraction.ts'

/**
 * While the card has the keys, Tab walks through its components and on past the last one. Enter opens the text of the one
 * that is selected, and Escape ends the walk there: its menu has the focus, and Tab goes on to the tools.
 */
export function listenToKeys(interaction: StageInteraction, layer: Element): () => void {
  const handleKeyDown = (event: KeyboardEvent) => {
    const { annotateEnable, interactionMode = INTERACTION_MODES.SELECT } = interaction.props
    const isSelecting = interaction.inBuilder && !annotateEnable && interactionMode === INTERACTION_MODES.SELECT
    if (!isSelecting || event.defaultPrevented) return
    if (!(event.target instanceof Element) || event.target.id !== CAPTURE_ID) return
    if (event.key === 'Tab' && interaction.selectNext(event.shiftKey ? -1 : 1)) event.preventDefault()
    const [component, another] = interaction.selected
    if (event.key === 'Escape' && component && !interaction.editing) {
      layer.querySelector<SVGElement>('[aria-haspopup="menu"]')?.focus()
      event.preventDefault()
    }
    if (event.key !== 'Enter' || !component || another) return
    event.preventDefault()
    interaction.editText(component)
  }
  document.addEventListener('keydown', handleKeyDown)
  return () => document.removeEventListener('keydown', handleKeyDown)
}
