/** What parts the fields of a CSV file: its first row tells, for the other sign may then stand in them, as in 2,3. */
export function delimiterOf(text: string): ';' | ',' {
  const [header = ''] = /^.*[^\s,;].*$/m.exec(text) ?? []
  return header.split(';').length > header.split(',').length ? ';' : ','
}
