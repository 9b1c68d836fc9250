/** Which letters stand before and behind each, in names and words of Latin alphabets. A blank is the word's end. */
const NEIGHBOURS: Record<string, string> = {
  á: ' bcdefghijklmnoprstuvxyzčřšž| abcdefghjklmnpqrstuvxzñčřšž',
  à: ' bcdfgijlmnoprstvz| ns',
  ă: 'bcdlmprtzţ| cdlmnrtz',
  â: ' bcdfghiklmnorstvyzéş| bcdfhklmnrtuvyzğ',
  å: ' bdfghklmnprstvå| bdegklnprstvå',
  ä: ' bdfghijklmnoprstvwzä| bcdfghijklmnprstuvxyä',
  ã: ' chilmnorstuvç| eo',
  ą: 'bcdgijklmnprstvwzłšż| bcdgjklprstzćłżž',
  ā: ' bcdgijklmnprstvzš| bcdgjklmnprstvš',
  æ: ' bdfghjklmnprstuv| dfgklnrstv',
  ć: ' aeiyóąęś| abeikmuwš',
  č: ' abeijklmnoprstuvyáíúěīšů| aeikmnorstuváí',
  ç: ' acehiklnopruçüğış| aeiklmotuãçõöüı',
  ď: ' aeiruěž| akmotuá',
  đ: ' aenoruvć| aeiouv',
  é: ' abcdefghijklmnoprstuvxyzé| abcdefghjklmnoprstuvzé',
  è: ' bcdfghilmnoprstuvyz| bcdglmnqrstvz',
  ê: ' cdfilmnrtuv| lmnst',
  ě: 'bdmnptv| cdhjklmnprstvzčřšž',
  ë: 'aeimnou| ilnrstv',
  ė: 'abdgklmnprstvzšž| djklmnprstvž',
  ę: 'bcdgijklnprstwzłš| bcdgkpstzćłś',
  ē: ' bcdjlmnprstvzģķņš| cdgjklmnprstvzģļš',
  ğ: 'aeiouöüı| abdeilmrtuçüı',
  ģ: ' eioruēļž|eiuēī',
  í: ' abcdefghjklmnoprstuvyzčřšž| abcdefghjklmnopqrstvxzčřšťž',
  ì: ' bcdgilmnprstuvz| ',
  î: ' ano| lt',
  ï: 'aeo| acdlmnrsw',
  į: ' bdejklnprstš| dgjkmprstvž',
  ī: ' abcdglmnprstvzķš| bcdgjklmnprstvzš',
  ı: 'bcdfgklmnprstyzçğş| bcdfgklmnoprstyzçğş',
  ķ: ' aeioruēīņš|aeiuēī',
  ľ: ' deiou| agjou',
  ļ: ' aegikoptuāēļ| aeiosuāēģļšū',
  ł: ' abdegikmoprsuwyzóą| abceknotuyóąę',
  ń: 'aeiouy| cks',
  ň: 'aejlopruyzáěšů| akotuá',
  ñ: ' aeiouáóú|aeiouó',
  ņ: ' aeiorzā|aeiosuāēķš',
  º: ' | ',
  ó: ' bcdefghijklmnoprstvwzñł| bcdefghijklmnprstvwxzñćłźż',
  ò: ' bcdgilmnprstuvz| ',
  ô: 'cnprtv|dlmnrst',
  ö: ' bdfghijklmnoprstvwyzçö| bcdefghijklmnoprstvwyzßäöğş',
  ő: ' bdghklnrstvyz| bdfijklnprstvz',
  õ: ' hjklmnprstvç|aeghijklmnprstuv',
  ø: ' bdefghjklmnprst| bdefgjklmnprstvy',
  œ: ' bcmnsv|cdeistu',
  ř: ' abdeikoptuváíě| aeikmotáí',
  ś: ' aeijouyę| cklmnrwć',
  š: ' abegijklmnoprtuvyáíúýāćēīļņū| abdeijklmnoprstuvyáíāąćčēėīįķňťų',
  ş: ' aefikmnoruvyüı| abeiklmotuçüı',
  ß: 'aeiouöü| belt',
  ť: 'aeosuyíš| akotá',
  ţ: ' aeinruăî| aeiouă',
  ú: ' abdeghijklmnoprstvyz| abcdeghjklmnprstvzñčřš',
  ù: ' abdegilnorst| ',
  û: 's|lr',
  ů: 'cdghjklmnprstvzčřž| bcjklmnrsvzčňšž',
  ü: ' bcdefghijklmnprstvwyzçğş| bcdefghjklmnprstvyzçğş',
  ű: ' dgjmrstvyz| bceijklmnrstvz',
  ų: 'bdgijklmnprstvš| js',
  ū: ' bcdgijklmnrstļš| bcdklmnrstzš',
  ý: 'bdhklmnrstv| bcdklmnprstuzš',
  ź: ' adeouóę| dklmnrwć',
  ž: ' adegijlnoruvyzáíąėěīįů| abcdefgiklmnoprstuvyáíāďėģīů',
  ż: ' adeijklouyóąę| abdeklmnosuyóą',
}

/**
 * Both halves of NEIGHBOURS as strings of two signs, so that one lookup serves either side: ď
 * gives ' ď' and 'aď' from its first half, 'ďa' and 'ď ' from its second.
 */
const PAIRS = new Set(
  Object.entries(NEIGHBOURS).flatMap(([letter, neighbours]) => {
    const [before = '', behind = ''] = neighbours.split('|')
    return [...[...before].map((one) => one + letter), ...[...behind].map((one) => letter + one)]
  }),
)

const LETTER = /^[\p{L}\p{M}]$/u
const LATIN = /^\p{Script=Latin}$/u
const CAPITAL = /^\p{Lu}$/u
const SMALL = /^\p{Ll}$/u
const CONSONANTS = /^[b-df-hj-np-tv-xz]{3}$/
/** Each of these is in no other alphabet. */
const VIETNAMESE = /[ơưƠƯ\u1ea0-\u1ef9]/
/**
 * C1 control signs, and the sign that TextDecoder puts for bytes it can't decode.
 */
const FAULTY = /[\u0080-\u009f\ufffd]/

/** It’s, l’école, the students’, 5 m³, and Nº. */
const TYPICAL = [
  /\p{L}[‘’](?:s|t|d|m|ll|re|ve|hui)(?!\p{L})/iu,
  /(?:(?:^|[^\p{L}])[cdjlmnost]|qu|ll|un)[‘’]\p{L}/iu,
  /s’(?!\p{L})/iu,
  /(?:^|[\s\d/])[kdcm]?m[²³]/,
  /(?:^|[^\p{L}])n[º°](?!\p{L})/iu,
]

/** Where the signs that people type may stand. */
const SIGNS = {
  alone: /[€£¥¢§°¹²³½¼¾µ×÷±·©®™•–—…«»¿¡ªº№\u00a0]/,
  beforeLetter: /[§°½¼¾µ×÷±·©•–—…«»¿¡“”„‚‘’\u00a0]/,
  behindLetter: /[°¹²³×÷±·®™–—…«»ªº“”‘’\u00a0]/,
  betweenLetters: /[×÷±·–—‘’\u00a0]/,
}

/** How many of a text's letters stand where such letters do, less those that don't. ASCII says nothing. */
export function readsWell(text: string): number {
  let score = 0
  // Goes by UTF-16 units, so an emoji between blanks is rated as two signs and costs 2.
  for (let at = 0; at < text.length; at++) {
    const sign = text.charAt(at)
    if (sign <= '\x7f') continue
    // Four signs behind are what ’hui needs: its three letters, and one more to show that the word
    // ends there.
    const [left, right] = [text.slice(Math.max(0, at - 3), at), text.slice(at + 1, at + 5)]
    // One such sign outweighs four well placed letters at 2 points each.
    if (FAULTY.test(sign)) score -= 10
    else score += LETTER.test(sign) && !/[ªºµ]/.test(sign) ? rateLetter(sign, left, right) : rateSign(sign, left, right)
  }
  return score
}

/**
 * The ü of Müller gets 2, since both mü and ül are known pairs. With one known neighbour a letter
 * gets 0, with none -2, before anything is taken off.
 */
function rateLetter(letter: string, left: string, right: string): number {
  const [before, behind] = [left.slice(-1), right.charAt(0)]
  const [a, b] = [neighbour(before), neighbour(behind)]
  // Without neighbours there is nothing to compare, so a single letter counts only a little in
  // favour.
  if (a === ' ' && b === ' ') return 0.5
  // Other scripts have letters only beside their own.
  if (!LATIN.test(letter)) return [a, b].filter((one) => one === ' ' || one > '\x7f').length * 2 - 2
  // NEIGHBOURS has none of these letters, so without this line each would cost at least 2.
  if (VIETNAMESE.test(letter)) return 2
  // In lower case İ becomes two units, an i and a combining dot, of which the first is kept.
  const small = letter.toLowerCase().charAt(0)
  // İ is an i with a dot.
  const known = small === 'i' ? 2 : Number(PAIRS.has(a + small)) + Number(PAIRS.has(small + b))
  // In GRöße the ö follows two capitals: its known neighbours give 2, and the wrong case takes 3
  // off, which leaves -1.
  const isMisplaced = CAPITAL.test(letter)
    ? SMALL.test(before) || (CAPITAL.test(before) && SMALL.test(behind))
    : /\p{Lu}{2}$/u.test(left)
  // Between consonants stands a vowel, but for places such as Krško and names such as Krčmar.
  const bare = (a + small + b).normalize('NFD').replace(/\p{M}/gu, '')
  // Krško would otherwise lose 2 points, as r, s and k are three consonants once the háček is off.
  const isSpoken = /^šk[aoi](?!\p{L})/u.test(letter + right) || (a === 'r' && small === 'č')
  // A blank is no consonant, so nothing is crowded at a word's edge. Nor is anything beside ł or
  // đ, which NFD leaves whole.
  const isCrowded = CONSONANTS.test(bare) && !isSpoken
  // The half point makes über count 1.5 and Über 2, so a reading with a capital at the word's
  // start wins a tie.
  return known * 2 - 2 - (isMisplaced ? 3 : 0) - (isCrowded ? 2 : 0) - (a === ' ' && SMALL.test(letter) ? 0.5 : 0)
}

/**
 * The empty string at either end of the text becomes a blank too. A digit stays itself and is in
 * no pair, so it doesn't pass for a word's edge.
 */
const neighbour = (sign: string) => (/[\p{L}\p{M}\d]/u.test(sign) ? sign.toLowerCase() : ' ')

/**
 * Ranges from 2 for a typical use down to -10 for a sign stuck to a letter where it isn't typed.
 */
function rateSign(sign: string, left: string, right: string): number {
  if (TYPICAL.some((pattern) => pattern.test(left + sign + right))) return 2
  const [isBehind, isBefore] = [LETTER.test(left.slice(-1)), LETTER.test(right.charAt(0))]
  if (!isBehind && !isBefore) return SIGNS.alone.test(sign) ? 0.5 : -1
  // Units follow numbers: the ° in 20°C tells nothing for or against the encoding.
  if (isBefore && /\d$/.test(left)) return 0
  const place = isBehind && isBefore ? 'betweenLetters' : isBefore ? 'beforeLetter' : 'behindLetter'
  // As bad as a faulty sign: M¸ller costs 10, whatever else reads well.
  if (!SIGNS[place].test(sign)) return -10
  // A “ behind a word closes a German quotation, but opens an English one, so it counts slightly
  // against the reading.
  return sign === '“' && isBehind ? -1 : 0
}
