const SIGNS = [',', ';', '\t'] as const

/** What parts the fields of a CSV file: its first row tells, for the other signs may then stand in them, as in 2,3. */
export function delimiterOf(text: string): (typeof SIGNS)[number] {
  const [header = ''] = /^.*[^\s,;].*$/m.exec(text) ?? []
  const countOf = (sign: string) => header.split(sign).length
  return SIGNS.reduce((one, other) => (countOf(other) > countOf(one) ? other : one))
}
