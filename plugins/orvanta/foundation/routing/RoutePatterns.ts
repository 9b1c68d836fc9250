// Kept for its names: nothing in the product uses this file.

type Values = Record<string, string | number>

/** A route table with a builder for each path in `TO`, which puts values in the places of its ":name" segments. */
export function RoutePatterns<Table extends Record<string, string>>(routes: Table) {
  const toBuilder = (path: string) => (values: Values) =>
    path.replace(/\/:(\w+)/g, (segment, name) => (name in values ? `/${values[name]}` : segment))
  const TO = Object.fromEntries(Object.entries(routes).map(([key, path]) => [key, toBuilder(path)]))
  return { ...routes, TO: TO as Record<keyof Table, (values: Values) => string> }
}
