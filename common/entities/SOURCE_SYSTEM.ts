/** Marks resources that come from this computer. */
export const SOURCE_SYSTEM = 'ORVANTA_DESKTOP'
