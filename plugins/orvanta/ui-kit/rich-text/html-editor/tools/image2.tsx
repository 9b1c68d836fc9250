/*
 * Lets the user change the description, width and alignment of a selected picture. The command,
 * the Enter key, a double click and the context menu all lead to one dialog, which needs a picture
 * as the node selection. The dialog holds its edits in its own state, and only applying them
 * builds a new editor state with the picture still selected. Dragging the corner is left to the
 * node view, which shares the size calculation with the dialog.
 */
import type { Node } from 'prosemirror-model'
import { type EditorState, NodeSelection } from 'prosemirror-state'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownList } from '../../../elements/choices/DropdownList.tsx'
import { NumberInput } from '../../../elements/inputs/NumberInput.tsx'
import { schema } from '../../core/schema.ts'
import { EditorDialog, Field } from '../EditorDialog.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'
import { onDoubleClick } from './onDoubleClick.ts'
import { MAX_WIDTH, MIN_WIDTH, resizableImage, resized } from './resizableImage.ts'

/** Pictures are resized by their corner; a double click, Enter or their menu opens their properties. */
export const image2: HtmlEditorPlugin = {
  name: 'image2',
  commands: {
    image: {
      exec: (editor) => editor.frame.showOverlay(<ImageDialog editor={editor} />),
      // The dialog takes a selected picture for granted, so this check has to stay in step with
      // it.
      canRun: ({ state }) => selectedImage(state) !== undefined,
    },
  },
  viewProps: (editor) => ({
    nodeViews: { image: resizableImage },
    handleDoubleClickOn: onDoubleClick(editor, 'image', 'image'),
    handleDOMEvents: {
      keydown: (_, event) => {
        // Runs for Enter alone. When the command reports that it didn't run, the key goes on to
        // its usual handling.
        const isOpened = event.key === 'Enter' && editor.execCommand('image')
        if (isOpened) event.preventDefault()
        return isOpened
      },
    },
  }),
  contextMenu: (editor) =>
    selectedImage(editor.state)
      ? [{ key: 'image', label: lang.elementEditor.html.image.title, onSelect: () => editor.execCommand('image') }]
      : [],
}

function selectedImage({ selection }: EditorState): Node | undefined {
  return selection instanceof NodeSelection && selection.node.type === schema.nodes.image ? selection.node : undefined
}

/**
 * A float on the picture comes before the alignment of its paragraph: a picture floated left in a
 * centred paragraph is "left". Without a float, any paragraph alignment other than centre reads as
 * "none".
 */
function alignmentOf(state: EditorState, image: Node): string {
  const isCentred = state.selection.$from.parent.attrs.data?.['text-align'] === 'center'
  return ['left', 'right'].find((side) => side === image.attrs.css.float) ?? (isCentred ? 'center' : 'none')
}

/** Text flows around a picture at the left or right; a centred one centres its paragraph. */
function changeImage(state: EditorState, attrs: Node['attrs'], alignment: string): EditorState {
  const { $from, from } = state.selection
  const float = alignment === 'left' || alignment === 'right' ? alignment : ''
  // Null keeps the node type. The css is copied, so the attributes of the old node, which earlier
  // states still use, aren't altered.
  const tr = state.tr.setNodeMarkup(from, null, { ...attrs, css: { ...attrs.css, float } })
  const { data } = $from.parent.attrs
  // The paragraph is touched only if centring has to change. Going from "center" to "none" clears
  // its alignment, but a paragraph aligned right keeps that when the picture is "none", and a
  // floated picture leaves its paragraph alone.
  if (!float && (alignment === 'center') !== (data['text-align'] === 'center')) {
    tr.setNodeAttribute($from.before(), 'data', { ...data, 'text-align': alignment === 'center' ? alignment : '' })
  }
  // The changed picture is a new node, so the selection is made again in the new document. Its
  // position still holds, as neither step changes the length.
  return state.apply(tr.setSelection(NodeSelection.create(tr.doc, from)))
}

function ImageDialog({ editor }: { editor: HtmlEditor }) {
  // Taken once, when the dialog opens: the picture and its size on screen stay fixed while the
  // fields are edited. That size is the base for the proportions.
  const [{ image, shown }] = useState(() => ({
    image: selectedImage(editor.state)!,
    shown: (editor.view.nodeDOM(editor.state.selection.from) as Element).querySelector('img')!.getBoundingClientRect(),
  }))
  const [alt, setAlt] = useState<string>(image.attrs.alt ?? '')
  // Undefined until the user enters a width, so that applying a new description alone doesn't
  // write a size into the picture.
  const [width, setWidth] = useState<number>()
  const [alignment, setAlignment] = useState(() => alignmentOf(editor.state, image))
  const { html, htmlTools } = lang.elementEditor
  const alignments = [
    { id: 'none', name: html.image.inLine },
    { id: 'left', name: htmlTools.JustifyLeft },
    { id: 'center', name: htmlTools.JustifyCenter },
    { id: 'right', name: htmlTools.JustifyRight },
  ]
  const handleApply = () => {
    const attrs = width === undefined ? image.attrs : resized(image, width, shown)
    editor.setState(changeImage(editor.state, { ...attrs, alt }, alignment))
  }
  return (
    <EditorDialog editor={editor} title={html.image.title} onApply={handleApply}>
      <Field label={html.image.alt}>
        <input className="form-control" value={alt} onChange={({ target }) => setAlt(target.value)} />
      </Field>
      <Field label={html.image.width}>
        <NumberInput
          aria-label={html.image.width}
          value={width ?? Math.round(shown.width)}
          min={MIN_WIDTH}
          max={MAX_WIDTH}
          onChange={setWidth}
        />
      </Field>
      <Field label={html.image.alignment}>
        <DropdownList
          aria-label={html.image.alignment}
          data={alignments}
          textField="name"
          valueField="id"
          value={alignment}
          onChange={(chosen) => setAlignment((chosen as { id: string }).id)}
        />
      </Field>
    </EditorDialog>
  )
}
