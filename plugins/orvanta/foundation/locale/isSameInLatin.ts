const OTHERS = 'АВЕКМНОРСТУХІаеорсухіΑΒΕΖΗΙΚΜΝΟΡΤΥΧοχ'
const LATIN = 'ABEKMHOPCTYXIaeopcyxiABEZHIKMNOPTYXox'

/**
 * Whether two texts are the same, if need be by how their letters look: on a Russian or a Greek keyboard, x = 5 and CO₂ are
 * typed with letters of its own.
 */
export function isSameInLatin(one: string, other: string, isSame: (one: string, other: string) => boolean): boolean {
  if (isSame(one, other)) return true
  const [latin, wanted] = [toLatin(one), toLatin(other)]
  return (latin !== one || wanted !== other) && isSame(latin, wanted)
}

/** With the Latin letters that look like its Russian and Greek ones. */
export function toLatin(text: string): string {
  const latin = text.replace(/[\u0370-\u04ff]/g, (letter) => LATIN[OTHERS.indexOf(letter)] ?? letter)
  // Beside numbers, small letters are those of a formula or a unit, too: н2о and 5 км.
  return /\d/.test(text) ? latin.replace(/[вкмнт]/g, (letter) => 'bkmht'['вкмнт'.indexOf(letter)]!) : latin
}
