/** The address's hash as the page was opened with it, before any route changed it. */
export const startHash = globalThis.location?.hash ?? ''
