import { makeAutoObservable } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'

export interface Rule {
  /** The `name` of the field. */
  field: string
  message: () => string
  /** Gets what the field holds, and what all fields hold. */
  isMet: (value: string, values: Record<string, string>) => boolean
}

/** Checks an older form when it is sent. Its messages are drawn under the fields. */
export class FormValidator {
  /** The message of each field that is wrong. */
  errors: Record<string, string> = {}
  private readonly rules: readonly Rule[]

  constructor(...rules: Rule[]) {
    this.rules = rules
    makeAutoObservable(this, {}, { autoBind: true })
  }

  /** True when everything is right; else the first wrong field gets the focus. A required field must hold something. */
  validate(form: HTMLFormElement): boolean {
    const fields = [...form.elements].filter((element) => element instanceof HTMLInputElement && element.name !== '')
    const inputs = fields as HTMLInputElement[]
    const values = Object.fromEntries(inputs.map((input) => [input.name, input.value]))
    this.errors = {}
    for (const input of inputs) {
      const message = this.judge(input, values)
      if (message) this.errors[input.name] = message
    }
    const wrong = inputs.find(({ name }) => this.errors[name])
    wrong?.focus()
    return !wrong
  }

  reset(): void {
    this.errors = {}
  }

  private judge(input: HTMLInputElement, values: Record<string, string>): string | undefined {
    if (input.type === 'checkbox') {
      return input.required && !input.checked ? lang.registration.SignUpInput.errors.legal : undefined
    }
    if (input.required && input.value.trim() === '') return lang.security.requiredFieldLabel
    return this.rules.find(({ field, isMet }) => field === input.name && !isMet(input.value, values))?.message()
  }
}
