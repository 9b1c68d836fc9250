import { useRef } from 'react'
import type { ChoiceProps } from '#ui-kit/elements/choices/Choice.ts'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'

export const PARENT_STANDARD_CHANGED = 'parent:standards:changed'

/** Offers the standards that its owner gives it, by their codes. Its element raises each choice as an event. */
export function ParentStandardsCombobox(props: ChoiceProps) {
  const element = useRef<HTMLDivElement>(null)
  const raise = (standard: unknown) => {
    const detail = { id: [(standard as { id: string }).id] }
    element.current!.dispatchEvent(new CustomEvent(PARENT_STANDARD_CHANGED, { bubbles: true, detail }))
  }
  return (
    <div ref={element} data-role="ov-activity-parent-standards-combobox" className="ov-older-picker">
      <Combobox isSearch {...props} textField="code" valueField="id" onSelect={raise} />
    </div>
  )
}
