/** The zone in which it is nine o'clock now, so that no day ends while a story is played, and no time is out of hours. Its name has the sign reversed. */
export function findMorning(): string {
  const behind = ((new Date().getUTCHours() - 9 + 36) % 24) - 12
  return `Etc/GMT${behind < 0 ? '' : '+'}${behind}`
}
