/*
 * Adds font marks to paragraph text that lacks them, with defaults taken from the editor's
 * configuration. It acts for framed editors only.
 */
import type { Mark } from 'prosemirror-model'
import { schema } from '../../core/schema.ts'
import type { HtmlEditorConfig, HtmlEditorPlugin } from '../types.ts'
import { isList } from './bulletFix.ts'

/** Every run of a paragraph states its size and family, so that it looks the same wherever it is shown. */
export const fontFix: HtmlEditorPlugin = {
  name: 'fontFix',
  fix(content, { isFramed, config }) {
    if (!isFramed) return
    const defaults = defaultFont(config)
    content.doc.descendants((node, position, parent) => {
      if (node.isText && parent?.type === schema.nodes.paragraph) {
        // A run that has its own size but no family gets only the family; marks that are there are
        // never replaced.
        const missing = defaults.filter((mark) => !mark.type.isInSet(node.marks))
        // Marks don't shift positions, so those of the walk stay valid while content changes.
        for (const mark of missing) content.addMark(position, position + node.nodeSize, mark)
      }
      // False keeps the walk out of a list, so text in lists gets no defaults.
      return !isList(node)
    })
  },
}

/**
 * With the names "A/Arial;B/Georgia" and the label "B" the family is Georgia. A size label of
 * "14px" gives 14 and then "14px"; an empty one parses to NaN and adds no size mark.
 */
function defaultFont({ font_names = '', font_defaultLabel, fontSize_defaultLabel = '' }: HtmlEditorConfig): Mark[] {
  const fonts = font_names.split(';').map((entry) => entry.split('/'))
  const family = fonts.find(([label]) => label === font_defaultLabel)?.[1] ?? 'Open Sans'
  const size = Number.parseFloat(fontSize_defaultLabel)
  const marks = [schema.mark('font-family', { value: family })]
  return size ? [...marks, schema.mark('font-size', { value: `${size}px` })] : marks
}
