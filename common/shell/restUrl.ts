/** The address of a REST call at the school. */
export function restUrl(tenant: string, path: string): string {
  return `${tenant.replace(/\/+$/, '')}/fundara/${path}`
}
