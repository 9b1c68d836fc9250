/*
 * Shows a grid of characters and types the chosen one into the document. A click on a button goes
 * through `choose` to the `specialchar` command, whose transaction inserts the character at the
 * selection and so replaces what was selected.
 */
import { choose } from '../FloatingMenu.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'
import { item } from './basics.ts'
import { withMenu } from './formats.tsx'

/**
 * Spreading a string gives one entry for each character. None may occur twice, since the character
 * is also the React key of its button.
 */
const CHARACTERS = [
  ...'àáâãäåæçèéêëìíîïñòóôõöøœùúûüýÿß',
  ...'ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØŒÙÚÛÜÝ¿¡«»„“”–…§¶©®',
  ...'€£¥¢₹₽₺',
  ...'←→↑↓↔⇒⇔',
  ...'±×÷≠≈≤≥∞√∑π°‰µ²³¼½¾',
]

/** Letters and signs that a keyboard may lack. */
export const specialchar: HtmlEditorPlugin = {
  name: 'specialchar',
  commands: { specialchar: withMenu('SpecialChar', (state, character) => state.apply(state.tr.insertText(character))) },
  items: { SpecialChar: { ...item('SpecialChar', 'omega', 'specialchar'), Menu: CharacterGrid } },
}

function CharacterGrid({ editor }: { editor: HtmlEditor }) {
  return (
    <div role="menu" className="ov-html-editor__characters">
      {CHARACTERS.map((character) => (
        <button
          key={character}
          type="button"
          role="menuitem"
          tabIndex={-1}
          className="ov-button button-quaternary"
          onKeyDown={({ key, currentTarget }) => stepSideways(key, currentTarget)}
          onClick={() => choose(editor, 'specialchar', character)}
        >
          {character}
        </button>
      ))}
    </div>
  )
}

function stepSideways(key: string, { nextElementSibling, previousElementSibling }: HTMLElement): void {
  // Any other key finds no element here, and at either end of the grid the neighbour is null, so
  // the focus then stays where it is.
  const neighbour = { ArrowRight: nextElementSibling, ArrowLeft: previousElementSibling }[key]
  if (neighbour instanceof HTMLElement) neighbour.focus()
}
