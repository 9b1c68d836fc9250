import { Fragment, type Mark, Slice } from 'prosemirror-model'
import { type EditorState, Plugin } from 'prosemirror-state'
import { cleanPaste } from '#ui-kit/rich-text/core/cleanPaste.ts'
import { currentMarks } from '#ui-kit/rich-text/core/inlineStyles.ts'
import {
  applyDefaultTextStyle,
  convertFromHTML,
  convertToHTML,
  createEditorState,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { CUSTOM_STYLES } from '#ui-kit/rich-text/core/styleNames.ts'

const FONT = [CUSTOM_STYLES.FONT_SIZE, CUSTOM_STYLES.FONT_FAMILY]

/** What is typed on an empty line that the caret has moved to, and what is pasted, has the look that the tools show. */
export const keepTypingStyle = new Plugin({
  appendTransaction(transactions, before, after) {
    const isSet = transactions.some((tr) => tr.storedMarksSet)
    if (isSet || after.storedMarks || !isOnEmptyLine(after)) return null
    const marks = marksToKeep(before)
    return marks.length > 0 ? after.tr.setStoredMarks(marks) : null
  },
  props: {
    transformPasted({ content, openStart, openEnd }, { state }, isPlain) {
      const marks = marksToKeep(state)
      return new Slice(
        withMarks(content, isPlain ? marks : ofTypes(marks, [...FONT, CUSTOM_STYLES.COLOR])),
        isAligned(content) && isOnEmptyLine(state) ? 0 : openStart,
        openEnd,
      )
    },
  },
})

/** A text that was pasted on a card. Unless it was copied in one of our editors, it has the letters of a new one. */
export function styleAsNew(html: string): string {
  const marks = ofTypes(applyDefaultTextStyle(createEditorState()).storedMarks ?? [], FONT)
  const text = convertFromHTML(cleanPaste(html, { keepsPictures: true, keepsColors: true }))
  return convertToHTML(createEditorState(text.copy(withMarks(text.content, marks))))
}

/** Such a paragraph takes the place of an empty line, or it would stand as that did. */
const isAligned = ({ firstChild }: Fragment) => Boolean(firstChild?.attrs.data?.['text-align'])

function isOnEmptyLine({ selection: { empty, $from } }: EditorState): boolean {
  return empty && $from.parent.isTextblock && $from.parent.content.size === 0
}

function marksToKeep(state: EditorState): Mark[] {
  return currentMarks(state).filter(({ type }) => type.name !== 'link')
}

/** Bold and the like stay where the copied text has them, or all of it would be so. */
function ofTypes(marks: readonly Mark[], names: readonly string[]): Mark[] {
  return marks.filter(({ type }) => names.includes(type.name))
}

function withMarks(content: Fragment, marks: readonly Mark[]): Fragment {
  return Fragment.fromArray(
    content.content.map((node) => {
      if (!node.isInline) return node.copy(withMarks(node.content, marks))
      const missing = marks.filter(({ type }) => !type.isInSet(node.marks))
      return node.mark(missing.reduce((all, mark) => mark.addToSet(all), node.marks))
    }),
  )
}
