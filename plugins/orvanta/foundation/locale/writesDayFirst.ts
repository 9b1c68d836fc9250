/** Whether an English locale has other dates than US English: most of those who speak it write the day first. */
export const writesDayFirst = (locale: string): boolean => /^en[-_](?!US|PH)/i.test(locale)
