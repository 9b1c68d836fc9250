/**
 * Fills `{0}`, `{1}` and so on with the values in order. Zero shows as "0", a missing, empty or false value as nothing;
 * a placeholder without a value stays.
 */
export function stringFormat(template: string, ...values: unknown[]): string {
  return values.reduce<string>(
    (text, value, index) => text.replaceAll(`{${index}}`, () => (value === 0 ? '0' : String(value || ''))),
    template,
  )
}

export const StringFormatter = { format: stringFormat }
