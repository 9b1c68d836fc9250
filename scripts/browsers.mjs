/**
 * The oldest browsers that are served: the last ones for devices that get no newer, such as an iPad Air 2 and Windows 8,
 * and of Firefox the first one that knows `:has()` and counts a text's letters.
 */
export const OLDEST = /** @type {const} */ ({ chrome: 109, edge: 109, firefox: 128, safari: 15.6 })

/** Down to these the build lowers the web application's syntax and styles. */
export const buildTargets = Object.entries({ ...OLDEST, ios: OLDEST.safari }).map(([name, version]) => name + version)

/** A regular expression that no tool lowers. Where it is a literal, Safari refuses its whole file below 16.4. */
export const HAS_LOOKBEHIND = /\(\?<[=!]/
