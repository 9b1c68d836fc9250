export { connectHost, isHosted } from './connectHost.ts'
export type { PageHost, Remote } from './types.ts'
