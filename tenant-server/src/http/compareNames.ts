const { compare } = new Intl.Collator('en', { numeric: true })

/** For lists by name, in which "Pupil 2" comes before "Pupil 10". */
export const compareNames = compare
