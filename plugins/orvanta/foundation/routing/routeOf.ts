/** What the address names beside the `key=value` segments, which hold only what is selected there. */
export function routeOf(hash: string): string {
  return hash
    .split('/')
    .filter((segment) => segment && !segment.includes('='))
    .join('/')
}
