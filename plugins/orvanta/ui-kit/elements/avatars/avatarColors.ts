/** Backgrounds of the people and classes that have no picture. */
export const AVATAR_COLORS = [
  '#fd888b',
  '#8e6693',
  '#4ac3eb',
  '#ffbf24',
  '#75b728',
  '#762084',
  '#5974ee',
  '#ff9424',
  '#37a581',
  '#c84447',
  '#9f59ab',
  '#26adda',
  '#feaeb0',
  '#c14777',
  '#3e6ea0',
  '#e4692b',
  '#388e8a',
] as const

/** The same key has the same colour on every screen. */
export function colorOf(key: string): string {
  let sum = 0
  for (let index = 0; index < key.length; index++) sum += key.charCodeAt(index)
  return AVATAR_COLORS[sum % AVATAR_COLORS.length]!
}
