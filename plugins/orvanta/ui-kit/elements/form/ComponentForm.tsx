import { createContext, type FormEvent, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import type { FormRecord } from './fieldChange.ts'

export interface ComponentFormContextValue {
  /** The live record of the reported values. */
  json: FormRecord
  /** The last processing had failed when the form was drawn. */
  rejected?: boolean
  /** Why it had failed. */
  serverError?: unknown
  /** What the form found wrong when it was sent, by the name of the field. */
  problems?: Record<string, string | undefined>
  /** A field's report of its value, and whether it is valid. */
  report: (key: string, value: unknown, ok: boolean) => void
}

/** How the fields in a `ComponentForm` reach it. */
export const ComponentFormContext = createContext<ComponentFormContextValue | null>(null)

export interface ComponentFormProps extends BaseProps {
  /** Style class of the form. */
  klass?: string
  /** Names of the fields that the form can't do without. */
  keys?: string[]
  onReady?: (json: FormRecord) => unknown
  onPending?: (json: FormRecord) => unknown
  process?: (json: FormRecord) => unknown
  children?: ReactNode
}

/** Collects what its fields report, and processes it once every required field is valid. */
export class ComponentForm extends BaseComponent<ComponentFormProps> {
  static override readonly defaultProps: ComponentFormProps = {
    ...BaseComponent.defaultProps,
    klass: 'form',
    keys: [],
    onReady: () => {},
    onPending: () => {},
    process: () => {},
  }

  private readonly json: FormRecord = {}
  private rejected?: boolean
  private serverError?: unknown

  handleReport = (key: string, value: unknown, ok: boolean): void => {
    this.rejected = false
    if (ok) this.json[key] = value
    else delete this.json[key]
    const { onReady, onPending } = this.props
    if (this.isValid) onReady?.(this.json)
    else onPending?.(this.json)
  }

  handleSubmit = async (event: FormEvent): Promise<void> => {
    event.preventDefault()
    if (!this.isValid) return
    try {
      await this.props.process?.(this.json)
      this.rejected = false
    } catch (error) {
      // The fields show it: they learn of the refusal when the form is drawn again.
      this.rejected = true
      this.serverError = error
    }
  }

  override render(): ReactNode {
    const { klass, children } = this.props
    const { json, rejected, serverError, handleReport: report } = this
    return (
      <ComponentFormContext value={{ json, rejected, serverError, report }}>
        <form className={klass} onSubmit={this.handleSubmit}>
          {children}
        </form>
      </ComponentFormContext>
    )
  }

  private get isValid(): boolean {
    return this.props.keys!.every((key) => key in this.json)
  }
}
