/*
 * Joins a ProseMirror view, which owns the DOM of the text, to a React owner, which keeps the
 * state. A transaction becomes a new state in `handleChange`, which updates the view at once,
 * draws the entities and then tells the owner; the state comes back later as a prop and is
 * recognised in `componentDidUpdate`. Entities with a view of their own are places: ProseMirror
 * creates and destroys them, and `render` fills each through a portal. The view exists only
 * between mounting and unmounting.
 */
import type { Node } from 'prosemirror-model'
import { type EditorState, NodeSelection } from 'prosemirror-state'
import type { EditorView, NodeView, NodeViewConstructor } from 'prosemirror-view'
import { Component, type ComponentType, createRef, type ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { createView } from './createView.ts'
import type { EditorPlugin, EntityViewProps } from './EditorPlugin.ts'
import { ENTITY_NODES, entityOf } from './entities.ts'
import { toggleInlineStyle } from './inlineStyles.ts'
import { schema } from './schema.ts'

export interface PluginEditorProps {
  /** Made by `createEditorState`. */
  editorState: EditorState
  /** Each new state, also when only the caret has moved. */
  onChange?: (editorState: EditorState, force?: boolean) => void
  onFocus?: (event: FocusEvent) => unknown
  onBlur?: (event: FocusEvent) => unknown
  /** A click has selected a formula, so `insertMath` replaces it. Not for formulas that a plug-in draws. */
  onFormulaClick?: (formula: string, entityKey: number) => unknown
  /** Taken once, when the editor is placed. */
  plugins?: readonly EditorPlugin[]
  placeholder?: string
  readOnly?: boolean
  spellCheck?: boolean
  /** A paste comes with its colours and centring. */
  keepsColors?: boolean
  /** An answer in one line, as it is typed: phones neither begin it with a capital nor mend it. */
  isOneLine?: boolean
  /** Enter was pressed in one line. */
  onEnter?: () => void
  id?: string
  className?: string
  'aria-label'?: string
  'aria-labelledby'?: string
}

/** The place of an entity that React draws. */
interface Place {
  key: string
  dom: HTMLElement
  node: Node
  View: ComponentType<EntityViewProps>
  getPos: () => number | undefined
}

/**
 * Controls inside a drawn entity. Their events stay with them and don't reach the editor's own
 * handling.
 */
const FIELDS = 'input, select, textarea, button, audio'

/** The editable text. Its owner keeps the state, and may hand in one that a tool has made. */
export class PluginEditor extends Component<PluginEditorProps> {
  view: EditorView | undefined
  private readonly mount = createRef<HTMLDivElement>()
  private readonly places = new Set<Place>()
  private placesChanged = false
  /**
   * Only counts up, so a new place never takes over the React key, and with it the component
   * state, of one that is gone.
   */
  private placeCount = 0
  /** States that were reported and haven't come back yet: the view is ahead of them. */
  private reported: EditorState[] = []

  /** The newest state; the owner's may be a key press behind. */
  get editorState(): EditorState {
    return this.view?.state ?? this.props.editorState
  }

  focus(): void {
    this.view?.focus()
  }

  blur(): void {
    this.view?.dom.blur()
  }

  hasFocus(): boolean {
    return this.view?.hasFocus() ?? false
  }

  override componentDidMount(): void {
    const { editorState, plugins = [] } = this.props
    this.view = createView(this.mount.current!, {
      state: editorState,
      plugins,
      nodeViews: this.createNodeViews(plugins),
      settings: () => this.settings(),
      onStyleKey: (style) => this.handleChange(toggleInlineStyle(this.editorState, style, true)),
      // Applied to the view's state, not to the owner's, so quick key presses build on one
      // another.
      dispatchTransaction: (transaction) => this.handleChange(this.editorState.apply(transaction)),
      // Returning true keeps ProseMirror from splitting the block, also when the owner gave no
      // `onEnter`.
      handleKeyDown: (_, { key }) => {
        const endsLine = key === 'Enter' && Boolean(this.props.isOneLine)
        if (endsLine) this.props.onEnter?.()
        return endsLine
      },
      handleClickOn: (_view, _at, node, position) => this.handleClickOn(node, position),
      handleDOMEvents: {
        focus: (_, event) => void this.props.onFocus?.(event),
        blur: (_, event) => void this.props.onBlur?.(event),
      },
    })
    // Creating the view has made the first places, but the render before it knew of none.
    this.drawPlaces()
  }

  override componentDidUpdate(before: PluginEditorProps): void {
    const { view, props } = this
    // A `forceUpdate` by `drawPlaces` leaves the props object the same, so the update that it
    // causes ends here and doesn't loop.
    if (!view || props === before) return
    // Tells an echo from a state of the owner's own. With A, B and C reported and B handed in,
    // `echo` is 1, C stays in the list, and the view isn't set back to B, which would undo the
    // last key press. A state that was never reported empties the list and replaces what the view
    // shows.
    const echo = this.reported.indexOf(props.editorState)
    if (props.editorState !== before.editorState) this.reported = echo < 0 ? [] : this.reported.slice(echo + 1)
    if (props.editorState !== before.editorState && echo < 0) view.updateState(props.editorState)
    else if (SETTINGS.some((name) => props[name] !== before[name])) view.setProps({})
    else return
    // The render just done ran before the view was updated, so the places have to be drawn again
    // with its present state.
    this.placesChanged ||= this.places.size > 0
    this.drawPlaces()
  }

  override componentWillUnmount(): void {
    this.view?.destroy()
    this.view = undefined
  }

  /**
   * The state is noted before the owner hears of it, as the owner may hand it back during the
   * call. The view comes before the places, because it creates and destroys them.
   */
  private readonly handleChange = (state: EditorState, force?: boolean): void => {
    this.reported.push(state)
    this.view?.updateState(state)
    this.drawPlaces()
    this.props.onChange?.(state, force)
  }

  private handleClickOn(node: Node, position: number): boolean {
    const { onFormulaClick, readOnly } = this.props
    if (!onFormulaClick || readOnly || node.type !== schema.nodes.formula) return false
    const { tr, doc } = this.editorState
    // Dispatched before the owner is called, so by then the newest state has the formula selected.
    this.view?.dispatch(tr.setSelection(NodeSelection.create(doc, position)))
    onFormulaClick(node.attrs.formula, position)
    return true
  }

  private settings() {
    const { readOnly, placeholder, keepsColors, id, className, spellCheck = false, isOneLine } = this.props
    const asTyped = isOneLine && { autocapitalize: 'off', autocorrect: 'off', 'aria-multiline': 'false' }
    const ofField = {
      'aria-label': this.props['aria-label'],
      'aria-labelledby': this.props['aria-labelledby'],
      ...asTyped,
    }
    // Spreading false adds nothing, so a read-only text gets neither the labels nor the one-line
    // attributes.
    const attributes = { id, class: className, spellcheck: String(spellCheck), ...(!readOnly && ofField) }
    return { readOnly, placeholder, keepsColors, attributes }
  }

  private createNodeViews(plugins: readonly EditorPlugin[]): Record<string, NodeViewConstructor> {
    // When two plug-ins draw the same entity type, the later one wins.
    const views: EditorPlugin['views'] = Object.assign({}, ...plugins.map((plugin) => plugin.views))
    const create: NodeViewConstructor = (node, _, getPos) => {
      const View = views?.[entityOf(node)!.type]
      // Without a result the schema draws the node.
      return View ? this.createPlace(node, View, getPos) : (undefined as unknown as NodeView)
    }
    // Formulas are left to the editor unless a plug-in has a view for them.
    const names = ENTITY_NODES.filter((name) => name !== 'formula' || views?.FORMULA)
    return Object.fromEntries(names.map((name) => [name, create]))
  }

  /**
   * Hands ProseMirror an empty span at once; the portal fills it when `drawPlaces` runs next.
   */
  private createPlace(node: Node, View: Place['View'], getPos: Place['getPos']): NodeView {
    const place: Place = { key: `${this.placeCount++}`, dom: document.createElement('span'), node, View, getPos }
    place.dom.className = 'ov-rich-text__place'
    this.places.add(place)
    this.placesChanged = true
    return {
      dom: place.dom,
      update: (next) => {
        // Returning false makes ProseMirror build a new node view. For the same type the span and
        // its key remain, so the component keeps its state and just gets the new entity.
        if (entityOf(next)?.type !== entityOf(place.node)?.type) return false
        place.node = next
        this.placesChanged = true
        return true
      },
      // True keeps an event from the editor. In a read-only text that goes for everything inside
      // the place.
      stopEvent: ({ target }) => Boolean(this.props.readOnly || (target as Element).closest?.(FIELDS)),
      // React changes the span's content on its own, and ProseMirror must not read that as an edit
      // of the text.
      ignoreMutation: () => true,
      destroy: () => {
        this.places.delete(place)
        this.placesChanged = true
      },
    }
  }

  private drawPlaces(): void {
    if (!this.placesChanged) return
    // Cleared before the drawing, so a change that comes up during it is kept for the next call.
    this.placesChanged = false
    this.forceUpdate()
  }

  override render(): ReactNode {
    const { readOnly = false } = this.props
    return (
      <>
        <div ref={this.mount} />
        {[...this.places].map(({ key, dom, node, View, getPos }) =>
          createPortal(
            <View
              entity={entityOf(node)!}
              entityKey={getPos() ?? 0}
              editorState={this.editorState}
              readOnly={readOnly}
              onChange={this.handleChange}
            />,
            dom,
            key,
          ),
        )}
      </>
    )
  }
}

/**
 * The props whose change alone makes the view read its settings again. The plug-ins aren't among
 * them, as they are taken once.
 */
const SETTINGS = ['readOnly', 'placeholder', 'spellCheck', 'id', 'className', 'aria-label', 'aria-labelledby'] as const
