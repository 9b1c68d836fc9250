type Container = Record<string, unknown>

const isIndex = (segment?: string) => /^\d+$/.test(segment ?? '')

/** Stores a value at a path such as "content.2.0.image", and makes the lists and objects on the way that are missing. */
export function modifyValueByPath(object: object, path: string | string[], value: unknown): unknown {
  const [segment, ...rest] = typeof path === 'string' ? path.split('.') : path
  if (segment === undefined || value === undefined) return object
  if (Array.isArray(object)) {
    while (object.length < Number(segment)) object.push(isIndex(rest[0]) ? [] : {})
  }
  const container = object as Container
  if (rest.length === 0) {
    container[segment] = value
    return value
  }
  container[segment] ??= isIndex(rest[0]) ? [] : {}
  return modifyValueByPath(container[segment] as Container, rest, value)
}
