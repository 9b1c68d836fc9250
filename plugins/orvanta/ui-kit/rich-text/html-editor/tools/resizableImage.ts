/*
 * Draws a picture in the editor with a handle that resizes it by dragging. During the drag only
 * the style of the drawn image changes; the document gets one transaction when the pointer is
 * released. The size calculation is also used outside the drag, and it keeps the proportions that
 * the picture had on screen.
 */
import { closeHistory } from 'prosemirror-history'
import { DOMSerializer, type Node } from 'prosemirror-model'
import { NodeSelection } from 'prosemirror-state'
import type { NodeViewConstructor } from 'prosemirror-view'
import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { isRightToLeft } from '../../../elements/readingDirection.ts'
import { schema } from '../../core/schema.ts'

export const MIN_WIDTH = 16
/**
 * The drag doesn't use this limit; there the width of the editor's content element is the bound.
 */
export const MAX_WIDTH = 2000

/** A picture's attributes at another width. The limits that it came with have served. */
export function resized({ attrs }: Node, width: number, shown: Size): Node['attrs'] {
  const css = { ...attrs.css, 'max-width': '', 'max-height': '' }
  // Shown at 400 by 300 and set to 200 wide, a picture becomes 150 high. A height that rounds to 0
  // is stored as null.
  return { ...attrs, css, width: Math.round(width), height: Math.round((width * shown.height) / shown.width) || null }
}

/** A picture with a handle at its corner. */
export const resizableImage: NodeViewConstructor = (node, view, getPos) => {
  // Drawn by the schema's own rule, so the image element needs no second description here.
  const image = DOMSerializer.renderSpec(document, schema.nodes.image!.spec.toDOM!(node)).dom as HTMLElement
  const handle = document.createElement('span')
  handle.className = 'ov-html-editor__handle'
  handle.title = lang.elementEditor.html.image.resize
  const dom = document.createElement('span')
  dom.className = 'ov-html-editor__image'
  dom.style.cssFloat = node.attrs.css.float ?? ''
  dom.append(image, handle)

  handle.addEventListener('pointerdown', (press) => {
    press.preventDefault()
    // With the pointer captured, moves and the release reach the handle even when the pointer has
    // left it.
    handle.setPointerCapture(press.pointerId)
    const shown = image.getBoundingClientRect()
    const { cssText } = image.style
    // In right-to-left text a drag to the left widens the picture: a move of -50 counts as +50.
    const direction = isRightToLeft(dom) ? -1 : 1
    let width = shown.width

    handle.onpointermove = ({ clientX }) => {
      // The minimum is applied last, so it wins even if the editor is narrower than that.
      width = Math.max(MIN_WIDTH, Math.min(shown.width + direction * (clientX - press.clientX), view.dom.clientWidth))
      Object.assign(image.style, { width: `${width}px`, maxWidth: '', maxHeight: '' })
    }
    handle.onpointerup = handle.onpointercancel = ({ type }) => {
      handle.onpointermove = handle.onpointerup = handle.onpointercancel = null
      // Takes the preview off in every case, so a cancelled drag leaves no trace; a completed one
      // shows through the new attributes.
      image.style.cssText = cssText
      const position = getPos()
      // A press without a change of width adds nothing to the history, and a picture that has left
      // the document has no position.
      if (type !== 'pointerup' || width === shown.width || position === undefined) return
      // Closing the history group makes each resize an undo step apart from the edit before it.
      const tr = closeHistory(view.state.tr).setNodeMarkup(position, null, resized(node, width, shown))
      view.dispatch(tr.setSelection(NodeSelection.create(tr.doc, position)))
    }
  })
  // ProseMirror must not treat a press on the handle as a click in the text, nor take the style
  // changes of the preview for edits.
  return { dom, stopEvent: ({ target }) => target === handle, ignoreMutation: () => true }
}
