import '../../styles/card-fonts.css'
import 'prosemirror-view/style/prosemirror.css'
import './editing.css'
import { keymap } from 'prosemirror-keymap'
import type { Node } from 'prosemirror-model'
import { type EditorState, Plugin, Selection } from 'prosemirror-state'
import { Decoration, DecorationSet, type DirectEditorProps, EditorView, type NodeView } from 'prosemirror-view'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { drawFormula } from '../math/typesetter.ts'
import { cleanPaste, leavesPictures, readLines } from './cleanPaste.ts'
import { createParser } from './convertFromHTML.ts'
import { isEmptyContent } from './convertToHTML.ts'
import { writeCss } from './css.ts'
import type { EditorPlugin } from './EditorPlugin.ts'
import { keepDirections } from './keepDirections.ts'
import { addParagraphAfterTable, STYLE_KEYS } from './keys.ts'
import { schema } from './schema.ts'
import { cssOf } from './writeInline.ts'

export interface ViewSettings {
  readOnly?: boolean
  placeholder?: string
  /** A paste comes with its colours and centring. */
  keepsColors?: boolean
  /** Of the editable element. */
  attributes?: Record<string, string | undefined>
}

export interface ViewOptions extends Omit<DirectEditorProps, 'plugins'> {
  plugins?: readonly EditorPlugin[]
  /** Asked whenever the view updates. */
  settings: () => ViewSettings
  /** Ctrl or Cmd with B, I or U. */
  onStyleKey: (style: string) => void
}

/** Makes the element the editable text of any of the editors. */
export function createView(mount: HTMLElement, { plugins = [], settings, onStyleKey, ...props }: ViewOptions) {
  const styleKeys = Object.entries(STYLE_KEYS).map(([letter, style]) => [
    `Mod-${letter}`,
    () => {
      onStyleKey(style)
      return true
    },
  ])
  return new EditorView(
    { mount },
    {
      ...props,
      plugins: [
        keymap(Object.fromEntries(styleKeys)),
        keepCaret(),
        ...plugins.flatMap((plugin) => plugin.viewPlugin ?? []),
      ],
      nodeViews: { formula: formulaView, ...props.nodeViews },
      editable: () => !settings().readOnly,
      attributes: () => attributesOf(settings()),
      decorations: (state) => decorate(state, settings()),
      clipboardParser: createParser(plugins),
      transformPastedHTML: (html) => cleanPaste(html, settings()),
      clipboardTextParser: readLines,
      handlePaste: (_view, { clipboardData }, { size }) => {
        if (!leavesPictures(clipboardData, size > 0)) return false
        showNotice({ text: lang.elementEditor.picturesLeftOut })
        return size === 0
      },
      // A browser would open it in place of the page. Only a card takes files around its texts.
      handleDrop: ({ dom }, { dataTransfer }) => {
        if (!dataTransfer?.files.length) return false
        if (!dom.closest('.upload-card')) showNotice({ text: lang.elementEditor.picturesLeftOut })
        return true
      },
      handleClick: (view, _, event) => {
        const isBelow = event.clientY > (view.dom.lastElementChild?.getBoundingClientRect().bottom ?? 0)
        return view.editable && isBelow && addParagraphAfterTable(view.state, view.dispatch)
      },
    },
  )
}

/**
 * Whoever is back from a dialog goes on where they were: the browser puts the caret at the start of the text, and on a busy
 * device the editor would take that for the writer's wish.
 */
function keepCaret(): Plugin {
  // A pointer puts it where it is to be.
  let isPointedAt = false
  return new Plugin({
    props: {
      handleDOMEvents: {
        pointerdown: () => {
          isPointedAt = true
        },
        blur: () => {
          isPointedAt = false
        },
        focus: (view) => {
          if (!isPointedAt) queueMicrotask(() => isPutAtStart(view) && view.focus())
        },
      },
    },
  })
}

/** Whoever selects something else as soon as the text has the focus means it, such as a program that mends its spelling. */
function isPutAtStart(view: EditorView): boolean {
  const selection = document.getSelection()
  if (view.isDestroyed || !view.hasFocus() || !selection?.isCollapsed) return false
  const { anchorNode, anchorOffset } = selection
  if (!anchorNode || !view.dom.contains(anchorNode)) return false
  return view.posAtDOM(anchorNode, anchorOffset) <= Selection.atStart(view.state.doc).from
}

function attributesOf({ readOnly, placeholder, attributes }: ViewSettings): Record<string, string> {
  const field = readOnly ? {} : { role: 'textbox', 'aria-multiline': 'true', 'aria-placeholder': placeholder }
  const all = { ...field, ...attributes, class: `ov-rich-text ${attributes?.class ?? ''}` }
  return Object.fromEntries(Object.entries(all).filter((entry): entry is [string, string] => Boolean(entry[1])))
}

function formulaView(node: Node): NodeView {
  const dom = document.createElement('span')
  dom.className = 'ov-formula'
  drawFormula(dom, node.attrs.formula)
  return { dom, ignoreMutation: () => true }
}

const MARKER_PROPERTIES = ['font-size', 'font-family', 'color']

/** The placeholder, the side of each line, and bullets, numbers and empty lines in the size of the text around them. */
function decorate({ doc, storedMarks, selection }: EditorState, { placeholder }: ViewSettings): DecorationSet {
  const decorations = keepDirections(doc)
  const add = (node: Node, position: number, attributes: Record<string, string>) =>
    decorations.push(Decoration.node(position, position + node.nodeSize, attributes))
  if (placeholder && isEmptyContent(doc)) add(doc.firstChild!, 0, { 'data-placeholder': placeholder })
  const typed = storedMarks?.length ? schema.text(' ', storedMarks) : undefined
  doc.descendants((node, position) => {
    if (node.isTextblock) {
      const style = typed && node.childCount === 0 && selection.from === position + 1 && styleOf(typed, '')
      if (style) add(node, position, { style })
      return false
    }
    if (node.type !== schema.nodes.listItem) return true
    const run = node.firstChild?.firstChild ?? (selection.from === position + 2 ? typed : undefined)
    const style = run && styleOf(run, '--ov-marker-')
    if (style) add(node, position, { style })
    return true
  })
  return DecorationSet.create(doc, decorations)
}

function styleOf(run: Node, prefix: string): string {
  const css = cssOf(run)
  const declarations = MARKER_PROPERTIES.map((property) => writeCss(css, [property]))
  return declarations.map((declaration) => declaration && `${prefix}${declaration};`).join('')
}
