import { createContext, type FormEvent, type ReactNode, useContext, useLayoutEffect, useMemo } from 'react'
import type { FieldChange } from '../Profile.ts'

interface FieldState {
  isValid: boolean
  isDirty: boolean
}

interface SectionForm {
  showValidationMsgs: boolean
  onInputChange: (change: FieldChange) => unknown
  /** Without a state the field is gone. */
  report: (name: string, state?: FieldState) => void
}

interface AccountSectionFormProps extends Omit<SectionForm, 'report'> {
  /** Whether all fields are valid. */
  validationReport: (isValid: boolean) => unknown
  /** Whether any differs from what is stored. */
  dirtyReport: (isDirty: boolean) => unknown
  onSubmit: () => unknown
  children: ReactNode
}

const SectionFormContext = createContext<SectionForm | null>(null)

/** Gathers what its fields say of themselves, and tells the page how the whole section stands. */
export function AccountSectionForm(props: AccountSectionFormProps) {
  const { showValidationMsgs, onInputChange, validationReport, dirtyReport, onSubmit, children } = props
  const report = useMemo((): SectionForm['report'] => {
    const fields = new Map<string, FieldState>()
    return (name, state) => {
      if (state) fields.set(name, state)
      else fields.delete(name)
      const states = [...fields.values()]
      validationReport(states.every(({ isValid }) => isValid))
      dirtyReport(states.some(({ isDirty }) => isDirty))
    }
  }, [validationReport, dirtyReport])
  const handleSubmit = (event: FormEvent) => {
    // The form of a dialog that a field has opened tells of its own sending here too.
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    onSubmit()
  }
  return (
    <SectionFormContext value={{ showValidationMsgs, onInputChange, report }}>
      <form className="ov-section-form ov-stack" noValidate onSubmit={handleSubmit}>
        {children}
      </form>
    </SectionFormContext>
  )
}

/** Makes something a field of the section around it. Its problem shows only once a save was tried. */
export function useSectionField(name: string, isDirty: boolean, problem?: string) {
  const { showValidationMsgs, onInputChange, report } = useContext(SectionFormContext)!
  const isValid = problem === undefined
  useLayoutEffect(() => {
    report(name, { isValid, isDirty })
    return () => report(name)
  }, [report, name, isValid, isDirty])
  return { error: showValidationMsgs ? problem : undefined, change: (value: unknown) => onInputChange({ name, value }) }
}
