import core from '#strings/en-US/core.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'

/** What the server itself names in a new object. */
export const FIRST_TITLES = { section: core.carousel.defaultFirstSegmentName }

/** The same in the language of who makes it. */
export const firstTitles = (language?: string): Promise<typeof FIRST_TITLES> => translateInto(language, FIRST_TITLES)
