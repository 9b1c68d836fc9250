import { ROUTES } from '#foundation/routing/ROUTES.ts'

/** Where a learner gives the class's code and a name. */
export const joinRoute = (code = '') => (code ? `/roster/${encodeURIComponent(code)}` : '/roster')

export const learnerClassRoute = (code: string) => `/${ROUTES.LEARNER_CLASS}/${encodeURIComponent(code)}`
