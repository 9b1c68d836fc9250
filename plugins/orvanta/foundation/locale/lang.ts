import type { Lang } from '#strings/root.ts'

/** All interface texts, by area and key. Filled in place when the page starts and never replaced. */
export const lang = {} as Lang
