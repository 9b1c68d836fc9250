/*
 * Pins down which typed answers count as the accepted one, mostly as tables of pairs that
 * isSameText judges with the signs of a language. The tables hold near misses beside the matches,
 * because a rule that forgives more for one pair can easily let a wrong answer through in another.
 * Separate tables cover the teacher's own language, accents on any page, and scoring by case. The
 * last two tests keep very long answers from costing much time.
 */
import { expect, test } from 'vitest'
import { isSameText } from './shortTexts.ts'
import { signsOf } from './typedAnswers.ts'

// The key comes first and the typed text second, and the rules need not work both ways: Hügel may
// be typed Huegel, but aktuell not aktüll. Many pairs show where a rule ends. closeUp drops the
// blank in "Jupiter, Saturn" but keeps it in "1, 5", between two digits. The raised a is put on
// the line in 1a guerra, where a blank and two letters follow, and stays a power in 2ᵃ. "3 may be"
// has one gap between words for countGaps and "3 maybe" none, so the digit doesn't make them
// equal.
test.each([
  ['İstanbul', 'istanbul', true],
  ['İstanbul', 'Istanbul', true],
  ['Kır', 'Kir', false],
  ['Işık', 'ışık', true],
  ['İZMİR', 'izmir', true],
  ['Straße', 'STRASSE', true],
  ['Maße', 'Masse', false],
  ['Straße', 'Strasse', true],
  ['Grüsse', 'Grüße', true],
  ['Größe', 'Groesse', true],
  ['Jupiter, Saturn', 'jupiter,saturn', true],
  ['Jupiter, Saturn', 'Jupiter Saturn', false],
  ['1.5', '1, 5', false],
  ['οδός', 'ΟΔΟΣ', true],
  ['caf\u00e9', 'Cafe\u0301', true],
  ['1914–1918', '1914-1918', true],
  ['شمس', '\u200fشمس', true],
  ['٣ أيام', '3 أيام', true],
  ['2 kg', '2kg', true],
  ['x²', 'x^2', true],
  ['x<sup>2</sup>', 'x²', true],
  ['H₂O', 'h2o', true],
  ['le 1<sup>er</sup> mai', 'le 1er mai', true],
  ['1<sup>a</sup> guerra mondiale', '1a guerra mondiale', true],
  ['2<sup>a</sup>', '2a', false],
  ['XIXᵉ siècle', 'XIXe siècle', true],
  ['Ca<sup>2+</sup>-Ionen', 'Ca2+-Ionen', true],
  ['pK<sub>a</sub>', 'pKa', true],
  ['2<sup>n</sup>', '2n', false],
  ['Na<sup>+</sup>/K<sup>+</sup>-ATPase', 'Na+/K+-ATPase', true],
  ['X<sup>H</sup>X<sup>h</sup>', 'XHXh', true],
  ['ADP + P<sub>i</sub>', 'ADP + Pi', true],
  ['C<sub>n</sub>H<sub>2n−2</sub>', 'CnH2n-2', true],
  ['F<sub>A</sub> > F<sub>G</sub>', 'Fa>Fg', true],
  ['t<sub>1/2</sub> = 5 a', 't1/2=5a', true],
  ['230 Einwohner pro km<sup>2</sup>', '230 Einwohner pro km2', true],
  ['4.2 J g<sup>−1</sup> K<sup>−1</sup>', '4.2 J g-1 K-1', true],
  ['m<sup>2</sup>, dm<sup>2</sup>', 'm2, dm2', true],
  ['kg m⁻³', 'kg m-3', true],
  ['x<sup>−1</sup>', 'x-1', false],
  ['C<sub>n</sub>H<sub>2n+2</sub>', 'CnH2n', false],
  ['don’t', 'don´t', true],
  ['the rapist', 'therapist', false],
  ['Rome', 'Rome. ', true],
  ['Is it?', 'Is it.', false],
  ['20 m²', '20 m2', true],
  ['km²', 'Km2', true],
  ['9.81 m/s²', '9.81m/s2', true],
  ['20 m²', '20 m', false],
  ['m₁ + m₂', 'm1 + m2', true],
  ['0.5', '0.50', true],
  ['$5', '$5.00', true],
  ['$1,000', '$1,000.00', true],
  ['2.50', '2.5', false],
  ['1.5', '1.05', false],
  ['1.5.2026', '01.05.2026', true],
  ['1.5.2026', '1.50.2026', false],
  ['U = R · I', 'U=R*I', true],
  ['cœur', 'coeur', true],
  ['Ber\u00adlin', 'Berlin', true],
  ['wait…', 'wait...', true],
  ['Ça va ?', 'ça va?', true],
  ['Hügel', 'Huegel', true],
  ['Hügel', 'Hugel', false],
  ['aktuell', 'aktüll', false],
  ['مَدْرَسَة', 'مدرسة', true],
  ['مَدْرَسَةٌ', 'مَدْرَسَةً', false],
  ['المُدَرِّس', 'المدرّس', true],
  ['دَرَّسَ', 'دَرَسَ', false],
  ['شُكْراً', 'شكرًا', true],
  ['بَ', 'ب', false],
  ['كوكب الأرض', 'كوكب الارض', true],
  ['سأل', 'سال', false],
  ['ابن', 'أبن', false],
  ['وأنا من تونس', 'وانا من تونس', true],
  ['سأذهب', 'ساذهب', true],
  ['للأسف', 'للاسف', true],
  ['سألت', 'سالت', false],
  ['ما اسمك؟', 'ما اسمك?', true],
  ['\ufedb\ufe98\ufe8e\ufe8f', 'كتاب', true],
  ['إنّ', 'ان', false],
  ['самолёт', 'самолет', true],
  ['все', 'всё', false],
  ['papá', 'papa', false],
  ['Python 3.1', 'Python 3.10', false],
  ['3 may be', '3 maybe', false],
  ['x = 5', '\u0445=5', true],
  ['CO₂', '\u0421\u041e2', true],
  ['білім', 'бiлiм', true],
  ['мама', 'mama', false],
  ['«Да»', '"Да"', true],
  ['π', 'pi', true],
  ['3 cm × 4 cm', '3cm x 4cm', true],
  ['2H₂ + O₂ → 2H₂O', '2H2+O2-->2H2O', true],
  ['7.30 Uhr', '7:30 Uhr', true],
  ['7.30 Uhr', '7.3 Uhr', false],
  ['7.30 pm', '7:30 pm', true],
  ['3 ~ 5', '3 5', false],
  ['北京', '北京。', true],
  ['20 ℃', '20°C', true],
  ['5 ㎡', '5 m²', true],
  ['แมว', 'เเมว', true],
  ['น้ำ', 'น\u0e4d้า', true],
  ['红、黄、蓝', '红，黄, 蓝', true],
  ['Fe³⁺', 'Fe3+', true],
  ['Fe³⁺', 'Fe^3+', true],
  ['Fe³⁺', 'Fe2+', false],
  ['SO₄²⁻', 'SO42-', true],
  ['O₂⁻', 'O²⁻', false],
  ['10⁻³', '10-3', false],
  ['¹⁴C', '14C', true],
  ['Ekin', 'E_kin', true],
  ['A ⇌ B', 'A <-> B', true],
])('%s may be written %s: %s', (key, typed, isRight) => {
  expect(isSameText(typed, { id: '', optionText: key }, signsOf('en'))).toBe(isRight)
})

// The columns are the language of the page, that of the teacher, the key and the typed text. The
// same sign can part thousands or decimals, so 1,000 is not taken for 1 on an English page with a
// German key. Zeros at the end are forgiven in 2,5 € but not in Mt 5,3, where 5,30 is something
// else.
test.each([
  ['de', 'de', '3.1.', '3.10.', false],
  ['en', 'de', '3.1.', '3.10.', false],
  ['de-CH', 'de-CH', '3.1.', '3.10.', false],
  ['de-CH', 'de-CH', '0.5', '0.50', true],
  ['en', 'de', '2,5 €', '2.50 €', true],
  ['en', 'de', '2,5 €', '2,50 €', true],
  ['en', 'de', '1', '1,000', false],
  ['fr', 'fr', '1,414', '1.414', true],
  ['fr', 'fr', '1414', '1.414', false],
  ['de', 'de', '2.050.000', '2050000', true],
  ['de', 'de', 'Mt 5,3', 'Mt 5,30', false],
  ['es', 'es', '(1,2)', '(1,20)', false],
  ['de', 'de', '2,50 am Tag', '2.50 am Tag', true],
])('on a page in %s, a teacher who writes %s accepts for %s %s: %s', (language, own, key, typed, isRight) => {
  expect(isSameText(typed, { id: '', optionText: key }, signsOf(language, own))).toBe(isRight)
})

// An accent may be missing on a capital, so Etats-Unis passes and etats-unis does not. One letter
// is too little to go by: A is not à. In Vietnamese the tone mark may stand on either vowel of
// hoá, but not of của.
test.each([
  ['États-Unis', 'Etats-Unis', true],
  ['États-Unis', 'ETATS-UNIS', true],
  ['États-Unis', 'états-unis', true],
  ['États-Unis', 'etats-unis', false],
  ['Énergie éolienne', 'ENERGIE EOLIENNE', true],
  ['école', 'Ecole', true],
  ['à', 'A', false],
  ['où', 'OU', false],
  ['parlé', 'PARLE', false],
  ['Ça va ?', 'Ca va?', true],
  ['À bientôt', 'A bientôt', true],
  ['Êtes-vous', 'Etes-vous', true],
  ['çam', 'Cam', false],
  ['ông', 'Ong', false],
  ['Él', 'El', false],
  ['Éjszaka után', 'Ejszaka után', false],
  ['Übung', 'Ubung', false],
  ['hoá học', 'Hóa học', true],
  ['luỹ thừa', 'lũy thừa', true],
  ['của', 'cuả', false],
  ['quý', 'qúy', false],
])('%s may be written %s, whatever the language of the page: %s', (key, typed, isRight) => {
  const judge = (language: string) => isSameText(typed, { id: '', optionText: key }, signsOf(language))
  // Three verdicts are compared at once, so a failure shows which page language differs.
  expect(['fr', 'en', 'vi'].map(judge)).toEqual([isRight, isRight, isRight])
})

// Each of these others differs from its key in something small: a full stop, a capital, a vowel
// mark, an accent, or ue for ü.
test.each([
  ['It rains.', ['It rains', 'it rains.']],
  ['كَتَبَ', ['كتب', 'كَتب']],
  ['всё', ['все']],
  ['École', ['Ecole']],
  ['Hügel', ['Huegel']],
])('where case is scored, %s is written in no other way', (key, others) => {
  const judge = (typed: string) => isSameText(typed, { id: '', optionText: key }, signsOf('fr'), true)
  // The key is judged along with the others, so a rule that turned everything down would fail
  // here, too.
  expect([key, ...others].filter(judge)).toEqual([key])
})

test('an endless answer holds nobody up', () => {
  // The clock starts before the strings of 2 to 6 million characters are built, so building them
  // counts towards the second.
  const begun = performance.now()
  const typed = ['a', 'ß ', '1, ', '½'].map((sign) => sign.repeat(2_000_000))
  expect(typed.filter((text) => isSameText(text, { id: '', optionText: 'Fe³⁺' }, signsOf('fr')))).toEqual([])
  expect(performance.now() - begun).toBeLessThan(1000)
})

test('thousands of answers that are far too long hold nobody up', () => {
  const signs = signsOf('fr')
  // The number in front makes each answer a different one, so remembering earlier results would
  // not help. The digit in the key Rome 1 satisfies HAS_NOTATION, and neither side has gaps
  // between words, so only the checks on length keep these answers from isSameNotation.
  const typed = Array.from({ length: 3000 }, (_, at) => at + '½'.repeat(200))
  expect(typed.filter((text) => isSameText(text, { id: '', optionText: 'Rome 1' }, signs))).toEqual([])
})
