export { connectHost } from './connectHost.ts'
export type { PageHost, Remote } from './types.ts'
