/** Gives an object members that are each made when they are first read. */
export function readLater<Members extends object>(
  makers: Iterable<[name: string, make: () => unknown]>,
  members = {} as Members,
): Members {
  for (const [name, make] of makers) {
    const settle = (value: unknown) => {
      Object.defineProperty(members, name, { value, writable: true, enumerable: true, configurable: true })
      return value
    }
    Object.defineProperty(members, name, {
      get: () => settle(make()),
      set: settle,
      enumerable: true,
      configurable: true,
    })
  }
  return members
}
