/** A stored row, whose flags are columns of 1 or 0. */
export function withFlags<Stored>(row: object, ...flags: readonly (string & keyof Stored)[]): Stored {
  return { ...row, ...Object.fromEntries(flags.map((name) => [name, Reflect.get(row, name) === 1])) } as Stored
}
