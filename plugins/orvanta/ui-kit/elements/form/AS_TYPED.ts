/**
 * For names, addresses and secrets. Else a phone begins them with a capital and mends them, and a browser may send them away
 * to check their spelling.
 */
export const AS_TYPED = { autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false }
