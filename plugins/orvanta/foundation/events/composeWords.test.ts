// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { composeWords } from './composeWords.ts'

// Listens on the window in the capture phase, before any listener of the form, and stays for all
// cases.
composeWords()

const WORD = { isComposing: true }
/**
 * No `isComposing` here: the number alone has to be enough.
 */
const SAFARI = { keyCode: 229 }

test.each<[string, string, KeyboardEventInit[], string]>([
  ['Enter that ends a word submits nothing', 'input', [WORD], ''],
  ['nor does it in Safari, which tells of it after the word', 'input', [SAFARI], ''],
  ['the next one does', 'input', [WORD, {}], 'keydown keyup'],
  ['a formula isn’t finished by it', 'math-field', [WORD], ''],
  ['an editor hears what it composes, and the page around it doesn’t', 'b', [WORD], 'own own'],
  ['but all else', 'b', [WORD, {}], 'own own own keydown own keyup'],
])('%s', (_, field, presses, expected) => {
  // The `b` lies inside the editor, so its keys rise through the div to the form. The formula is
  // editable, too, but counts as no editor.
  document.body.innerHTML =
    '<form><input><math-field contenteditable="true"></math-field><div contenteditable="true"><b></b></div></form>'
  const heard: string[] = []
  for (const type of ['keydown', 'keyup']) {
    document.querySelector('form')!.addEventListener(type, () => heard.push(type))
    for (const editor of document.querySelectorAll('math-field, div'))
      editor.addEventListener(type, () => heard.push('own'))
  }
  const press = (type: string, init: KeyboardEventInit) =>
    document
      .querySelector(field)!
      .dispatchEvent(new KeyboardEvent(type, { key: 'Enter', code: 'Enter', bubbles: true, ...init }))
  for (const init of presses) {
    press('keydown', init)
    // The release carries no mark of composing. It is held back only because its code is that of
    // the key that went down.
    press('keyup', {})
  }
  expect(heard.join(' ')).toBe(expected)
})
