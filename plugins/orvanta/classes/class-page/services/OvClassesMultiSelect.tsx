import { createOlderPicker } from '#ui-kit/legacy/pickers/createOlderPicker.tsx'
import { StudentService } from './StudentService.ts'

/** Chooses among the user's own classes, by their ids. The list isn't kept: a student may enrol at any time. */
export const OvClassesMultiSelect = createOlderPicker('OvClassesMultiSelect', {
  list: { source: async () => (await StudentService.listClasses()).data ?? [], hasOwnNames: true },
  textField: 'displayName',
  isMultiple: true,
})

export default function ClassesField(props: { value: string[]; onChange: (ids: string[]) => void }) {
  // A picker of several reports the list of their ids.
  return <OvClassesMultiSelect {...props} onChange={(ids) => props.onChange(ids as string[])} />
}
