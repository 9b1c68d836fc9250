/** A row that was just read, whose flags are columns of 1 or 0. */
export function withFlags<Stored>(row: object, ...flags: readonly (string & keyof Stored)[]): Stored {
  for (const name of flags) Reflect.set(row, name, Reflect.get(row, name) === 1)
  return row as Stored
}
