/** Accents on one letter pile up over the lines above it. No language has as many as ten. */
const TOWER = /([\p{M}\u200c\u200d]{10})[\p{M}\u200c\u200d]+/gu

/** A text that stays on its own lines. `normalize` takes seconds to put a hundred thousand accents of one letter in order. */
export const cutTowers = (text: string): string => text.replace(TOWER, '$1')
