/*
 * Builds the elements around an editor's text, draws its toolbar and overlays with React, and
 * tracks whether the focus is in any of them. State changes end in `draw`, which works out afresh
 * where the toolbar stands and whether it shows. Editors that name the same shared space take
 * turns: two module-wide collections record the owner of each space and the living frames, so a
 * space can pass on when its owner is removed.
 */
import '../editor/editor.css'
import './html-editor.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { lang } from '#foundation/locale/lang.ts'
import type { ViewSettings } from '../core/createView.ts'
import { afterPress } from '../editor/afterPress.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import { HtmlToolbar } from './HtmlToolbar.tsx'

/** The editor whose toolbar stands in each shared space: the one that had the focus last. */
const spaceOwners = new Map<string, EditorFrame>()
/**
 * Lets `remove` find another frame that waits for the same space.
 */
const frames = new Set<EditorFrame>()

/** All that surrounds an editor's text: its box, its toolbar, and the menu or dialog that is open. */
export class EditorFrame {
  readonly container = document.createElement('div')
  readonly text = document.createElement('div')
  /** The toolbar item whose menu is open. */
  openItem: string | undefined
  private readonly editor: HtmlEditor
  private readonly toolbar = document.createElement('div')
  private readonly overlays = document.createElement('div')
  /**
   * Must stay below `overlays`, as fields are set in their written order.
   */
  private readonly root = createRoot(this.overlays)
  private overlay: ReactNode
  /**
   * Follows `editor.hasFocus`, but only from within `afterPress`, so that the toolbar doesn't come
   * or go at the moment the focus changes.
   */
  private showsFocus = false

  /**
   * The editor's `element`, `config` and `plugins` must be set before this runs, because `spaceId`
   * reads them here.
   */
  constructor(editor: HtmlEditor) {
    this.editor = editor
    const { element, isFramed } = editor
    this.container.className = clsx('ov-element-editor ov-html-editor', isFramed && 'mod-framed')
    this.toolbar.className = 'ov-html-editor__toolbar'
    this.container.append(this.toolbar, this.text, this.overlays)
    // A form field can't hold the editor, so it is hidden and the frame put behind it; any other
    // element has its content replaced.
    if (element.matches('textarea, input')) {
      element.hidden = true
      element.after(this.container)
    } else element.replaceChildren(this.container)
    // The toolbar may stand in a shared space outside the container, so both are watched. When it
    // is inside, an event arrives twice and `setFocus` ignores the second.
    for (const part of [this.container, this.toolbar]) {
      part.addEventListener('focusin', () => this.setFocus(true))
      part.addEventListener('focusout', ({ relatedTarget }) => this.handleFocusOut(relatedTarget as Node | null))
    }
    frames.add(this)
    // The first frame owns the space before any focus, so the space isn't left without a toolbar.
    if (this.spaceId && !spaceOwners.has(this.spaceId)) spaceOwners.set(this.spaceId, this)
  }

  textSettings(): ViewSettings {
    const { config, readOnly } = this.editor
    const placeholder = this.uses('confighelper') ? config.placeholder : undefined
    const label = config.label || config.placeholder || lang.elementEditor.html.editorLabel
    const attributes = {
      class: clsx('ov-html-editor__text', this.canResize() && 'mod-resizable'),
      dir: config.contentsLangDirection,
      'aria-label': readOnly ? undefined : label,
      // A text that scrolls must be reachable also when it can't be edited.
      tabindex: readOnly && this.editor.isFramed ? '0' : undefined,
    }
    return { readOnly, placeholder, attributes }
  }

  showMenu(item: string | undefined): void {
    this.openItem = item
    this.draw()
  }

  /** A dialog or the menu of the selected thing. */
  showOverlay(overlay: ReactNode): void {
    // Locked before the dialog takes the focus, or `handleFocusOut` would treat that as leaving
    // the editor.
    this.editor.lockSelection()
    this.overlay = overlay
    this.showMenu(undefined)
  }

  closeOverlay(): void {
    this.overlay = undefined
    this.draw()
    this.editor.unlockSelection()
  }

  draw(): void {
    const { editor, container, toolbar } = this
    // Calls put off by `afterPress` may arrive after the editor has ended, when the root must not
    // be drawn again.
    if (editor.status === 'destroyed') return
    const space = this.spaceId ? document.getElementById(this.spaceId) : null
    const holder = space ?? container
    const hasOwnBar = editor.isFramed && !this.spaceId
    // In a shared space that exists, ownership alone decides. Otherwise a read-only editor shows
    // no toolbar, a framed one without a named space shows it constantly, and the rest only with
    // the focus. A framed editor whose named space isn't in the page thus gets its toolbar in the
    // container, while focused.
    const isShown = space ? spaceOwners.get(space.id) === this : !editor.readOnly && (hasOwnBar || this.showsFocus)
    // Moved only when it stands elsewhere, since inserting an element again drops the focus inside
    // it.
    if (toolbar.parentElement !== holder) holder.prepend(toolbar)
    if (toolbar.hidden === isShown) toolbar.hidden = !isShown
    container.classList.toggle('mod-disabled', editor.readOnly)
    this.setHeight()
    this.root.render(
      <>
        {isShown && createPortal(<HtmlToolbar editor={editor} />, toolbar)}
        {this.overlay}
      </>,
    )
  }

  remove(): void {
    // Deleted first, so that the search for the next owner below can't find this frame.
    frames.delete(this)
    this.toolbar.remove()
    this.container.remove()
    this.editor.element.hidden = false
    // The editor may be ending while React draws its owner.
    queueMicrotask(() => this.root.unmount())
    if (!this.spaceId || spaceOwners.get(this.spaceId) !== this) return
    spaceOwners.delete(this.spaceId)
    ;[...frames].find((frame) => frame.spaceId === this.spaceId)?.takeSpace()
  }

  private get spaceId(): string | undefined {
    return this.uses('sharedspace') ? this.editor.config.sharedSpaces?.top : undefined
  }

  private uses(name: string): boolean {
    return this.editor.plugins.some((plugin) => plugin.name === name)
  }

  private canResize(): boolean {
    const { isFramed, config } = this.editor
    return isFramed && config.resize_enabled !== false && this.uses('resize') && !this.uses('autogrow')
  }

  /**
   * `rows` goes before the autogrow minimum, and either goes before `height`: with `rows` 3 the
   * least height is three lines plus two margins, and `height` is ignored. Inline editors get
   * neither.
   */
  private setHeight(): void {
    const { height, rows, autoGrow_minHeight } = this.editor.config
    const grown = this.uses('autogrow') && autoGrow_minHeight ? `${autoGrow_minHeight}px` : ''
    const least = rows ? `calc(${rows}lh + 2 * var(--ov-text-margin))` : grown
    const { style } = this.container
    style.setProperty('--ov-text-min-height', this.editor.isFramed ? least : '')
    style.setProperty('--ov-text-height', this.editor.isFramed && !least ? (height ?? '') : '')
  }

  private takeSpace(): void {
    if (!this.spaceId) return
    const before = spaceOwners.get(this.spaceId)
    // The owner changes before the earlier one is drawn, so that it finds itself replaced and
    // hides its toolbar before this one shows.
    spaceOwners.set(this.spaceId, this)
    before?.draw()
    this.draw()
  }

  private handleFocusOut(next: Node | null): void {
    const staysInside = this.container.contains(next) || this.toolbar.contains(next)
    if (!staysInside && !this.editor.isSelectionLocked) this.setFocus(false)
  }

  private setFocus(hasFocus: boolean): void {
    const { editor } = this
    if (hasFocus === editor.hasFocus) return
    // Set before the event is fired, as listeners read `hasFocus`; the check above ends repeated
    // calls without a second event.
    editor.hasFocus = hasFocus
    if (hasFocus) this.takeSpace()
    else this.openItem = undefined
    editor.fire(hasFocus ? 'focus' : 'blur')
    afterPress(() => {
      this.showsFocus = editor.hasFocus
      this.draw()
    })
  }
}
