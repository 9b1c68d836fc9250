import { withResolvers } from '../utils/withResolvers.ts'

const { promise, resolve } = withResolvers<void>()

/** Settles when the first page has been painted. What none waits for begins then. */
export const firstPage = promise
export const noteFirstPage = () => resolve()
