/** What a new password must be: 8 to 16 characters in one line, with a digit among them. */
export function isGoodPassword(password: string): boolean {
  return /^.{8,16}$/.test(password) && /[0-9]/.test(password)
}
