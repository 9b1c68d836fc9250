/** What the presentation add-in offers to the pages that it shows. Records travel as JSON texts. */
export interface AddInHost {
  getLoginSettings(): string
  /** Keeps how a page has signed in, so that the add-in can do so by itself; older ones don't. */
  setLoginSettings?(settings: string): void
  getTenantInfo(): string
  setTenantInfo(tenants: string): void
  /** The page for choosing a school puts its own operation here, which the add-in calls. */
  saveTenantInfo: () => void
  insertObject(resource: string): void
  reload(): void
}

/** The way to the presentation add-in. Its operations exist only where `isPptPlugin` answers true. */
export const orVantaAppQuery: Partial<AddInHost> & { isPptPlugin(): boolean } = Object.assign(findHost() ?? {}, {
  isPptPlugin: () => findHost() !== undefined,
})

function findHost(): Partial<AddInHost> | undefined {
  return (globalThis as { orVantaAppQuery?: Partial<AddInHost> }).orVantaAppQuery
}
