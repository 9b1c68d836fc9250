/*
 * Lets React screens use `EquationEditorWindow`. Mounting creates a window, renders it into the
 * block and shows it, and its events are passed on to the properties. A closed window is
 * forgotten, so the next update opens a new one: an owner that wants no more of them has to
 * unmount the component.
 */
import { Component, createRef, type ReactNode } from 'react'
import { EquationEditorWindow } from './EquationEditorWindow.tsx'

export interface EquationEditorDialogProps {
  /** LaTeX. */
  content?: string
  onInsert?: (latex: string) => unknown
  /** After `onInsert` too. */
  onClose?: () => unknown
}

/** The formula window for newer screens: it opens when this is placed, and again with new properties. */
export class EquationEditorDialog extends Component<EquationEditorDialogProps> {
  private readonly block = createRef<HTMLDivElement>()
  private window: EquationEditorWindow | undefined

  override componentDidMount(): void {
    this.open()
  }

  override componentDidUpdate(): void {
    // While a window is open, new `content` doesn't reach it. New handlers do, because the events
    // read `this.props` when they fire.
    if (!this.window) this.open()
  }

  override componentWillUnmount(): void {
    this.window?.destroy()
    this.window = undefined
  }

  private open(): void {
    const window = new EquationEditorWindow({ equationText: this.props.content ?? '', showLatex: true })
    this.window = window
    window.bind('onSelected', ({ equation }: { equation: string }) => this.props.onInsert?.(equation))
    window.bind('onClosed', () => {
      // This comes before `onClose`, so that an update set off there already finds no window and
      // opens the next.
      this.window = undefined
      this.props.onClose?.()
    })
    void window.render(this.block.current).then(() => window.showDialog())
  }

  override render(): ReactNode {
    return <div ref={this.block} />
  }
}
