// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { FormInput } from '../../elements/inputs/FormInput.tsx'

export interface CollegeReadinessProps {
  wrapperCls?: string
  onTextChange?: (text: string) => unknown
}

/** A free text that starts empty; a form around it hears nothing of it. */
export function CollegeReadiness({ wrapperCls, onTextChange }: CollegeReadinessProps) {
  return (
    <FormInput
      id="collegeReadinessLbl"
      label={lang.elementPropertiesComponents.formPanels.collegeReadiness}
      wrapperCls={clsx('college-readiness', wrapperCls)}
      onChange={({ target }) => onTextChange?.(target.value)}
    />
  )
}
