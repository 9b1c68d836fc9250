/** Huegel is what Germans write for Hügel on a keyboard from abroad. */
const writeOutUmlauts = (text: string) => text.replace(/[äöü]/gi, (letter) => `${letter.normalize('NFD').charAt(0)}e`)

/** The Swiss have no ß, nor have keyboards from abroad. In these words it isn't the same as ss: Maße, Buße. */
const writeDoubleS = (text: string) =>
  text.replace(/((?:^|[\s\p{P}])(?:ma|bu|flo|ru|scho))?ß/giu, (all, stem) => (stem ? all : 'ss'))

/** Vietnamese sets the tone of hoà, khoẻ and luỹ above either letter, but that of quý only above the last. */
const moveTones = (text: string) =>
  text
    .normalize('NFD')
    .replace(
      /(^|[^q])([ou])([\u0300\u0301\u0303\u0309\u0323])([aey])(?![\p{L}\p{M}])/giu,
      (all, before, first, tone, last) => (/oa|oe|uy/i.test(first + last) ? before + first + last + tone : all),
    )
    .normalize('NFC')

/** French keyboards have no capitals with accents. Other languages tell çam from cam, and ông from ong. */
const ACCENTED = /^(?:Ça$|[ÂÈ-ÊÎÏ]..)/i
const NOT_FRENCH = /(?![àâæçèéêëîïôùûüÿœ])[^\P{L}a-z]/iu

/** Whether two texts are the same words, in whichever way these are typed. The expected ones say what is forgiven. */
export const isSameWord = (typed: string, accepted: string): boolean =>
  [...new Set([accepted, writeOutUmlauts(accepted)])].some((spelling) => {
    const [one, other] = [typed, spelling].map((text) => moveTones(splitLetters(text))) as [string, string]
    if (NOT_FRENCH.test(other)) return isSameWithoutCase(one, other)
    return isSameWithoutCase(spellLike(other, one), spellLike(one, other))
  })

/** Few keyboards have œ. */
export const splitLetters = (text: string) => text.replaceAll('œ', 'oe').replaceAll('Œ', 'OE')

/** Takes the accent from the first letter of each word that begins with a bare capital in the other text. */
function spellLike(model: string, text: string): string {
  return text.replace(/\p{L}+/gu, (word, at: number) => {
    const bare = word.charAt(0).normalize('NFD').charAt(0).toUpperCase()
    const mayBeBare = ACCENTED.test(word) || (at === 0 && /^à /i.test(text))
    return mayBeBare && model.charAt(at) === bare ? bare + word.slice(1) : word
  })
}

const HAMZA = /(?!^[أإ]ن\p{M}*$)(ال|لل|(?:^|\s)(?:[وفبلك](?=.\p{L}{2})|س(?=.\p{L}{3}))?)[آأإ]/gu

/**
 * Turkish has its own other case for i and ı, which a phone that writes English doesn't know. Capitals lose the accents of
 * Greek and the ß. Russians write е for ё, and phones hide أ behind a long press of ا. Only where a word begins, also behind
 * "and", "the" and the like: within one, it tells سأل from سال, and alone, أن from إن.
 */
function isSameWithoutCase(typed: string, accepted: string): boolean {
  const [one, bare] = dropVowels(writeDoubleS(typed), writeDoubleS(accepted))
  const other = bare
    .replace(/ё/gi, (letter, at: number) => (/е/i.test(one.charAt(at)) ? one.charAt(at) : letter))
    .replace(HAMZA, (all, before: string, at: number) => (one.charAt(at + before.length) === 'ا' ? `${before}ا` : all))
  const inSmall = (text: string) => ['en', 'tr'].map((language) => text.toLocaleLowerCase(language))
  return (
    inSmall(one).some((text) => inSmall(other).includes(text)) ||
    ([typed, accepted].some(isInCapitals) &&
      ['en', 'el'].some((language) => one.toLocaleUpperCase(language) === other.toLocaleUpperCase(language)))
  )
}

const isInCapitals = (text: string) => text === text.toUpperCase()

const DOUBLINGS = /[\u0651\u05bc\u05c1\u05c2]/g

/**
 * Words in Arabic and Hebrew may lack any of their vowels, but not have others. Of a single letter the vowel is what was
 * asked for.
 */
function dropVowels(...texts: [string, string]): [string, string] {
  // The last vowel of شكرًا may be written above either letter.
  const [one = [], other = []] = texts.map(
    (text) =>
      text
        .replaceAll('\u0640', '')
        .replaceAll('\u0627\u064b', '\u064b\u0627')
        .match(/.\p{M}*/gsu) ?? [],
  )
  if (one.length !== other.length || one.length < 2) return texts
  const drop = (letters: string[], models: string[]) =>
    letters.map((letter, at) => (isSameLetter(letter, models[at]!) ? letter.charAt(0) : letter)).join('')
  return [drop(one, other), drop(other, one)]
}

/** A letter without marks may have any; one that is only marked as doubled, any vowel. */
function isSameLetter(...letters: [string, string]): boolean {
  if (!letters.every((letter) => /^[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(letter))) return false
  const [one, other] = letters.map((letter) => letter.slice(1)) as [string, string]
  const [vowels, others] = [one, other].map((marks) => marks.replace(DOUBLINGS, ''))
  const isDoubledAlike = String(one.match(DOUBLINGS)) === String(other.match(DOUBLINGS))
  return !one || !other || (isDoubledAlike && (!vowels || !others || vowels === others))
}
