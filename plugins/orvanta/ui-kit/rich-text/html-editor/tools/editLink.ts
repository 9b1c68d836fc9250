import { find } from 'linkifyjs'
import type { EditorState } from 'prosemirror-state'
import { isLinkAddress } from '#foundation/richText/addresses.ts'
import { currentMarks } from '../../core/inlineStyles.ts'
import { schema } from '../../core/schema.ts'

const link = schema.marks.link!

/** The address that was meant by what was typed; nothing if it is neither a web nor a mail address. */
export function readAddress(typed: string): string | undefined {
  const text = typed.trim()
  const address = isLinkAddress(text)
    ? text
    : find(text, { defaultProtocol: 'https' }).find(({ value }) => value === text)?.href
  return address && isLinkAddress(address) ? address : undefined
}

/** The whole link that the selection begins in or touches; otherwise the selection itself. */
export function findLink({ selection }: EditorState): { from: number; to: number; href?: string } {
  const { $from, from, to, empty } = selection
  const mark = link.isInSet($from.nodeAfter?.marks ?? []) ?? (empty && link.isInSet($from.nodeBefore?.marks ?? []))
  if (!mark) return { from, to }
  let run = { from: -1, to: -1 }
  $from.parent.forEach((child, offset) => {
    const start = $from.start() + offset
    if (!mark.isInSet(child.marks) || (start > from && start !== run.to)) return
    run = { from: start === run.to ? run.from : start, to: start + child.nodeSize }
  })
  return { from: run.from, to: Math.max(run.to, to), href: mark.attrs.href }
}

/** Links the selected words, or writes `text` as a link. Without an address the link goes and its words stay. */
export function setLink(state: EditorState, href: string | undefined, text = ''): EditorState {
  const { from, to } = findLink(state)
  const { tr } = state
  if (!href) return state.apply(tr.removeMark(from, to, link))
  const mark = link.create({ href, attributes: { target: '_blank', rel: 'noopener noreferrer' } })
  if (from < to) return state.apply(tr.addMark(from, to, mark))
  return state.apply(tr.replaceSelectionWith(schema.text(text || href, mark.addToSet(currentMarks(state))), false))
}
