/** The fields that differ from what was loaded. The school keeps the others, which somebody else may have changed. */
export function changedFields<Form extends object>(edited: Form, loaded: object = {}): Partial<Form> {
  const before = new Map(Object.entries(loaded))
  const isChanged = ([name, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(before.get(name))
  return Object.fromEntries(Object.entries(edited).filter(isChanged)) as Partial<Form>
}
