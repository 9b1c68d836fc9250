/** The field writes xᵃb and e²x without braces, which a plain text may mean otherwise. */
export const withBraces = (latex: string): string => latex.replace(/\^([a-z\d])(?=[a-z])/gi, '^{$1}')
