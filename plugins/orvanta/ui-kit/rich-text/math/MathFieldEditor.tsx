import { Component, createRef, type KeyboardEvent, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { LoadFailure } from '#foundation/routing/LoadFailure.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { MathField, MathKey } from './MathFieldInterface.ts'

export interface MathFieldEditorProps {
  latex?: string
  autoFocus?: boolean
  /** After each edit. */
  onChange?: (latex: string) => unknown
  /** The formula is finished. */
  onEnter?: () => unknown
}

const COMMANDS = new Map<string, MathKey>([
  ['Backspace', 'backspace'],
  ['ArrowLeft', 'left'],
  ['ArrowRight', 'right'],
])

/** A field in which a formula is edited as it will look. Its code comes when it is first shown. */
export class MathFieldEditor extends Component<MathFieldEditorProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }
  private readonly holder = createRef<HTMLSpanElement>()
  private field: MathField | undefined
  /** Keys that were pressed before the field was there. */
  private readonly waiting: ((field: MathField) => void)[] = []

  insertMath(latex: string): void {
    this.act((field) => field.write(latex))
  }

  keystroke(key: MathKey): void {
    this.act((field) => field.keystroke(key))
  }

  override componentDidMount(): void {
    if (this.props.autoFocus) this.holder.current?.focus()
    this.createField().catch((error: unknown) => {
      ErrorLog.error('MathFieldEditor -> load', error)
      this.setState({ hasFailed: true })
    })
  }

  override componentDidUpdate({ latex: before }: MathFieldEditorProps): void {
    const { latex = '' } = this.props
    if (latex !== (before ?? '') && latex !== this.field?.latex()) this.field?.latex(latex)
  }

  override componentWillUnmount(): void {
    this.field?.destroy()
    this.field = undefined
  }

  private async createField(): Promise<void> {
    const { MathFieldInterface } = await import('./MathFieldInterface.ts')
    if (!this.holder.current || this.field) return
    const field = MathFieldInterface.MathField(this.holder.current, {
      label: lang.elementFormulaEditor.panelHeader,
      handlers: {
        // Drawn later, it would put an older text into the field over the next keys, or Enter would insert that.
        edit: (edited) => flushSync(() => void this.props.onChange?.(edited.latex())),
        enter: () => this.props.onEnter?.(),
      },
    })
    this.field = field
    field.latex(this.props.latex ?? '')
    for (const action of this.waiting.splice(0)) action(field)
    if (this.props.autoFocus) field.focus()
  }

  /** Until the field has the focus, which it takes a moment after it has come. */
  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    const { key, target, currentTarget } = event
    const command = COMMANDS.get(key)
    // Both keys together are AltGr, which types.
    const isShortcut = (event.ctrlKey && !event.altKey) || event.metaKey
    if (target !== currentTarget || isShortcut || !(key.length === 1 || command || key === 'Enter')) return
    event.preventDefault()
    this.act((field) => {
      if (key === 'Enter') this.props.onEnter?.()
      else if (command) field.keystroke(command)
      else field.type(key)
    })
  }

  private act(action: (field: MathField) => void): void {
    if (!this.field) {
      this.waiting.push(action)
      return
    }
    action(this.field)
    // Who works the keypad with the keyboard stays on the key.
    if (!document.activeElement?.matches('.formula-key:focus-visible')) this.field.focus()
  }

  override render(): ReactNode {
    if (this.state.hasFailed) return <LoadFailure />
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps what is typed until the field is there
    return <span ref={this.holder} className="ov-math-field" dir="ltr" tabIndex={-1} onKeyDown={this.handleKeyDown} />
  }
}
