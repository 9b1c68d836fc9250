/*
 * Draws a form input whose value is checked after a pause, and decides when a complaint may be
 * seen. Change and blur both go through check, which remembers the event and starts the debounce;
 * validate then asks judge, keeps the outcome in state and reports it to the surrounding form. The
 * latest event serves as a token: a result that belongs to an older one is dropped, so a slow
 * check can't overwrite a newer one. What the context says is shown before the input's own
 * message.
 */
import clsx from 'clsx'
import type { ChangeEvent, FocusEvent, InputHTMLAttributes, ReactElement, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { debounce } from '#foundation/events/debounce.ts'
import { ComponentFormContext, type ComponentFormContextValue } from '#ui-kit/elements/form/ComponentForm.tsx'
import { RegistrationError } from './RegistrationError.ts'

export interface Validity {
  valid: boolean
  message?: string
}

type InputEvent = ChangeEvent<HTMLInputElement> | FocusEvent<HTMLInputElement>

export interface SignUpInputProps extends BaseProps {
  /** Attributes of the input; its `name` is the field's. */
  attrs?: InputHTMLAttributes<HTMLInputElement>
  /**
   * May answer at once or with a promise. A throw or a rejection counts as an invalid value.
   */
  validate?: (value: string | boolean) => Validity | Promise<Validity>
  /** Arranges the parts. */
  compose?: (input: ReactElement, message: ReactNode, feedback: ReactNode) => ReactNode
  /** Milliseconds of quiet before a value is checked. */
  debounceDelay?: number
  /** Marks a valid value. */
  iconFeedback?: boolean
  onBeforeValidate?: (event: InputEvent) => unknown
  onAfterValidate?: (validity: Validity, event: InputEvent) => unknown
  onInputDidFocus?: (event: FocusEvent) => unknown
  onInputDidBlur?: (event: FocusEvent) => unknown
}

interface SignUpInputState {
  /**
   * Undefined from a change until its check is done, so that the icon for a valid value goes away
   * meanwhile.
   */
  valid?: boolean
  message?: string
  displaymessage?: boolean
}

/** An input of a sign-up form. It checks what is typed, and complains only once the user has left it. */
export class SignUpInput extends BaseComponent<SignUpInputProps, SignUpInputState> {
  static override readonly contextType = ComponentFormContext
  /**
   * Given attrs replace the default object as a whole, so a caller who passes them must include
   * the name.
   */
  static override readonly defaultProps: SignUpInputProps = {
    ...BaseComponent.defaultProps,
    attrs: { type: 'text', name: 'data[]' },
    validate: () => ({ valid: true }),
    compose: (input, message, feedback) => (
      <div className="form-row">
        {input}
        {feedback}
        {message}
      </div>
    ),
    debounceDelay: 100,
    iconFeedback: false,
  }
  declare context: ComponentFormContextValue | null

  private latest: InputEvent | undefined
  /**
   * The delay is read once, when the instance is built; a later change of the prop has no effect.
   */
  private readonly validateSoon = debounce((event: InputEvent) => this.validate(event), this.props.debounceDelay!)

  override componentWillUnmount(): void {
    // Makes each pending event outdated, so a timer or a check that ends after unmounting neither
    // sets state nor reports.
    this.latest = undefined
  }

  override render(): ReactNode {
    const { attrs, compose, iconFeedback } = this.props
    const message = this.shownMessage
    const noteId = `${this.name}-note`
    const input = (
      <input
        {...attrs}
        className={clsx(attrs?.type !== 'checkbox' && 'form-control', attrs?.className, iconFeedback && 'validate')}
        aria-invalid={message ? true : undefined}
        aria-describedby={message ? noteId : attrs?.['aria-describedby']}
        onChange={this.handleChange}
        onFocus={this.props.onInputDidFocus}
        onBlur={this.handleBlur}
      />
    )
    const note = message && (
      <div id={noteId} className="help-block error active">
        <p>{message}</p>
      </div>
    )
    const feedback = iconFeedback && this.state.valid && (
      <span className="success p-icon-check-circle" aria-hidden="true" />
    )
    return compose!(input, note, feedback)
  }

  private get name(): string {
    return this.props.attrs?.name ?? ''
  }

  /** What the server says of the field counts more than our own check. */
  private get shownMessage(): string | undefined {
    const { rejected, serverError, problems } = this.context ?? {}
    const refusal =
      rejected && serverError instanceof RegistrationError ? serverError.getFieldMessage(this.name) : undefined
    // Passes on only null and undefined, so the form's problems count when the server has said
    // nothing of this field, and our own message comes last.
    return refusal ?? problems?.[this.name] ?? (this.state.displaymessage ? this.state.message : undefined)
  }

  private readonly handleChange = (event: ChangeEvent<HTMLInputElement>): void => {
    // What was said of the last text isn't true of this one, whose check may take a while.
    this.setState({ valid: undefined, displaymessage: false })
    this.check(event)
  }

  private readonly handleBlur = (event: FocusEvent<HTMLInputElement>): void => {
    // Checks again even if the text is the same, because a result that came from a change event
    // never shows its complaint.
    this.check(event)
    this.props.onInputDidBlur?.(event)
  }

  private check(event: InputEvent): void {
    this.latest = event
    this.validateSoon(event)
  }

  private async validate(event: InputEvent): Promise<void> {
    const isOutdated = () => event !== this.latest
    // Covers what happened during the delay; the same test after judge covers what happened while
    // the check ran.
    if (isOutdated()) return
    this.props.onBeforeValidate?.(event)
    const { checked, value: text } = event.target
    // A checkbox has the same value whether ticked or not, so its checked flag is what counts.
    const value = this.props.attrs?.type === 'checkbox' ? checked : text
    const validity = await this.judge(value)
    if (isOutdated()) return
    const { valid, message = '' } = validity
    // With a check that wants five signs, "QQQX" gives false on change and true on blur, while an
    // empty field gives false on both.
    const displaymessage = Boolean(value) && event.type !== 'change' && !valid && message !== ''
    this.setState({ valid, message, displaymessage })
    this.context?.report(this.name, value, valid)
    this.props.onAfterValidate?.(validity, event)
  }

  private async judge(value: string | boolean): Promise<Validity> {
    try {
      // The await belongs inside the try: a promise returned without it would reject past the
      // catch.
      return await this.props.validate!(value)
    } catch {
      return { valid: false, message: `Cannot validate ${this.name}.` }
    }
  }
}
