/** An address as the value of a style, whatever characters it holds. */
export const cssUrl = (address: string): string => `url(${JSON.stringify(address)})`
