import type { PageKind } from '../types.ts'

/** Those whose scripts come with the application, and not from a school. */
export const OWN_PAGES: PageKind[] = ['shell', 'offline', 'whiteboard']
