import { describe, expect, test } from 'vitest'
import { isSameFormula, isSameText, signsOf } from './typedAnswers.ts'

const formula = (latex: string) =>
  `<p><span class="mathquill-embedded-latex">${latex.replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</span></p>`
const text = (words: string) => `<p>${words.replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</p>`

/** Each line is one answer: by the keypad, by the keys of the formula field, and as plain text. No two are the same. */
const ANSWERS = [
  [formula('x\\leq5'), formula('x\\le5'), text('x <= 5'), text('x≤5'), 'x\\le5'],
  [formula('x\\geq5'), formula('x\\ge5'), text('x>=5')],
  [formula('x<5'), text('x < 5')],
  [formula('x\\ne5'), text('x != 5'), text('x≠5')],
  [
    formula('2\\operatorname{\\mathrm{kg}}'),
    formula('2kg'),
    formula('2\\ kg'),
    text('2 kg'),
    text('2kg'),
    text('２kg'),
  ],
  [formula('\\frac12'), formula('\\frac{1}{2}'), text('1/2'), text('½'), text('1 / 2')],
  [formula('3\\frac12'), text('3 1/2'), text('3½')],
  [formula('\\frac{31}{2}'), text('31/2')],
  [formula('50\\%'), text('50%'), text('50 %'), text('٥٠٪')],
  [formula('90\\degree'), formula('90^\\circ'), formula('90^{\\circ}'), text('90°'), text('90º')],
  [formula('2\\pi r'), text('2πr'), text('2 pi r')],
  [formula('3\\times4'), formula('3\\cdot4'), text('3×4'), text('3*4'), text('3 · 4'), text('3x4')],
  [formula('6\\div3'), formula('\\frac63'), text('6÷3'), text('6/3')],
  [formula('x^2'), formula('x^{2}'), text('x²'), text('x^2'), '<p>x<sup>2</sup></p>'],
  [formula('2^{10}'), formula('2^10'), text('2^10'), text('2¹⁰')],
  [formula('H_2O'), text('H₂O'), text('H2O'), '<p>H<sub>2</sub>O</p>'],
  [formula('\\log_28'), text('log₂8'), text('log₂ 8'), text('log2(8)')],
  [text('log 28')],
  [formula('\\log_2x'), formula('\\log_2\\left(x\\right)'), text('log₂ x'), text('log2(x)')],
  [formula('\\frac{a}{bc}'), text('a/(bc)')],
  [formula('\\frac ab\\cdot c'), formula('\\frac abc'), text('a/b*c')],
  [formula('x^{ab}'), text('x^(ab)')],
  [formula('x^a\\cdot b'), text('x^a*b')],
  [formula('-\\sin x'), formula('-\\sin\\left(x\\right)'), text('-sin(x)'), text('-sin x')],
  [formula('\\sin\\left(x\\right)y'), formula('\\sin x\\cdot y'), text('sin(x)y')],
  [formula('\\sin\\left(xy\\right)'), text('sin(xy)')],
  [formula('\\sin\\frac x2'), formula('\\sin\\left(\\frac x2\\right)'), text('sin(x/2)')],
  [formula('\\frac{\\sin x}2'), text('sin(x)/2')],
  [formula('\\cos60\\degree'), text('cos(60°)')],
  [
    formula('\\frac{\\sin x}{\\cos x}'),
    formula('\\frac{\\sin\\left(x\\right)}{\\cos\\left(x\\right)}'),
    text('sin(x)/cos(x)'),
  ],
  [formula('\\ln2\\cdot x'), formula('\\ln\\left(2\\right)x'), text('ln(2)*x')],
  [formula('\\ln\\left(2x\\right)'), text('ln(2x)')],
  [formula('\\log2x'), text('log 2x')],
  [formula('\\frac{\\ln8}{\\ln2}'), text('ln(8)/ln(2)'), text('ln 8/ln 2')],
  [formula('\\frac{\\ln2}{\\ln\\left(1+p\\right)}'), text('ln(2)/ln(1+p)')],
  [formula('\\log_212\\cdot a'), text('log₂(12)*a')],
  [formula('\\log_2\\left(12a\\right)'), text('log₂(12a)')],
  [formula('\\log_2\\frac xa'), text('log₂(x/a)')],
  [formula('\\frac{\\log_2x}a'), text('log₂(x)/a')],
  [formula('\\sin^230\\degree'), text('sin²(30°)'), text('sin²30°')],
  [formula('e^kt'), text('e^k*t'), text('e^k·t')],
  [formula('e^{kt}'), text('e^(kt)')],
  [formula('e^{x^2}y'), text('e^(x²)*y')],
  [formula('e^{x^2y}'), text('e^(x²y)')],
  [formula('\\frac3{x^2y}'), text('3/(x²y)'), text('3/(x²·y)')],
  [formula('\\frac3{x^2}y'), text('3/x²*y')],
  [formula('\\frac1{\\left(ax\\right)^2}'), text('1/(ax)²')],
  [formula('\\frac1{ax^2}'), text('1/(ax²)')],
  [formula('10^{-3}'), text('10^-3'), text('10⁻³'), text('10^(-3)')],
  [formula('e^{2x}'), text('e^(2x)')],
  [formula('\\sqrt2'), formula('\\sqrt{\\left(2\\right)}'), formula('\\surd2'), text('sqrt(2)'), text('√2')],
  [formula('\\frac{\\sqrt3}{2}'), text('√3/2'), text('sqrt(3)/2')],
  [formula('\\frac{x+1}{2y}'), text('(x+1)/(2y)')],
  [formula('\\frac{1}{2\\left(x+1\\right)}'), text('1/(2(x+1))')],
  [formula('\\left[1,2\\right)'), text('[1, 2)')],
  [formula('x+\\frac12'), text('x + 1/2')],
  [formula('5\\frac{m}{s^2}'), formula('\\frac{5m}{s^2}'), text('5 m/s²'), text('5m/s^2')],
  [formula('\\$5'), text('$5')],
  [formula('-5'), text('−5'), text('–5'), text('- 5')],
  [formula('\\left\\{1,2\\right\\}'), text('{1, 2}'), text('{1,2}')],
  [formula('\\left(1,2\\right)'), text('(1, 2)')],
  [formula('2+3'), text('2 + 3')],
  [formula('2x+1'), formula('2\\cdot x+1'), text('2*x + 1')],
  [formula('2xy\\left(x+1\\right)'), text('2*x*y*(x+1)')],
  [formula('3\\left(x-1\\right)'), text('3·(x-1)')],
  [text('5')],
  [text('12')],
  [text('1, 2')],
]

describe.each(['en', 'de', 'tr', 'ar'])('in %s', (language) => {
  const signs = signsOf(language)
  const isSame = (typed: string, optionText: string) => isSameFormula(typed, { id: '', optionText }, signs)

  test.each(ANSWERS)('%s is right however it is typed, and no other answer is', (...spellings) => {
    const missed = spellings.flatMap((key) => spellings.filter((typed) => !isSame(typed, key)))
    const mistaken = ANSWERS.flat().filter((other) => !spellings.includes(other) && isSame(other, spellings[0]!))
    expect({ missed, mistaken }).toEqual({ missed: [], mistaken: [] })
  })
})

test.each([
  ['.5', '0.5', true, true],
  ['2,5', '2.5', true, true],
  ['1 000', '1000', true, true],
  ['3,125', '3125', true, false],
  ['3.125', '3125', false, true],
  ['3,125', '3.125', false, false],
  ['3,125', '3,125', true, true],
  ['x=0,5', 'x = .5', true, true],
  ['2\\cdot0.50', '2*0.5', true, true],
])('"%s" for %s: in English %s, in German %s', (typed, key, ...verdicts) => {
  const judge = (language: string) => [
    isSameFormula(formula(typed), { id: '', optionText: text(key) }, signsOf(language)),
    isSameText(typed, { id: '', optionText: key }, signsOf(language)),
  ]
  expect(['en', 'de'].map(judge)).toEqual(verdicts.map((verdict) => [verdict, verdict]))
})

test('an endless answer holds nobody up', () => {
  const answers = ['a', 'sin^1', '1'].map((sign) => sign.repeat(200_000))
  expect(answers.filter((typed) => isSameFormula(typed, { id: '', optionText: 'x^2' }, signsOf('de')))).toEqual([])
})

test("a German teacher's 3,125 is right as 3.125 from a student with an English page, and wrong as 3125", () => {
  const judge = (typed: string) => isSameFormula(typed, { id: '', optionText: '3,125' }, signsOf('en', 'de'))
  expect([judge('3.125'), judge('3125')]).toEqual([true, false])
})

test.each([
  ['İstanbul', 'istanbul', true],
  ['İstanbul', 'Istanbul', true],
  ['Kır', 'Kir', false],
  ['Işık', 'ışık', true],
  ['İZMİR', 'izmir', true],
  ['Straße', 'STRASSE', true],
  ['Maße', 'Masse', false],
  ['οδός', 'ΟΔΟΣ', true],
  ['caf\u00e9', 'Cafe\u0301', true],
  ['1914–1918', '1914-1918', true],
  ['شمس', '\u200fشمس', true],
  ['٣ أيام', '3 أيام', true],
  ['2 kg', '2kg', true],
  ['x²', 'x^2', true],
  ['x<sup>2</sup>', 'x²', true],
  ['H₂O', 'h2o', true],
  ['don’t', 'don´t', true],
  ['the rapist', 'therapist', false],
  ['Rome', 'Rome. ', true],
  ['Is it?', 'Is it.', false],
  ['20 m²', '20 m2', true],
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
  ['самолёт', 'самолет', true],
  ['все', 'всё', false],
  ['papá', 'papa', false],
  ['Python 3.1', 'Python 3.10', false],
  ['3 may be', '3 maybe', false],
  ['Fe³⁺', 'Fe3+', true],
  ['Fe³⁺', 'Fe^3+', true],
  ['Fe³⁺', 'Fe2+', false],
  ['SO₄²⁻', 'SO42-', true],
  ['O₂⁻', 'O²⁻', false],
  ['10⁻³', '10-3', false],
  ['¹⁴C', '14C', true],
])('%s may be written %s: %s', (key, typed, isRight) => {
  expect(isSameText(typed, { id: '', optionText: key }, signsOf('en'))).toBe(isRight)
})

test.each([
  ['de', 'de', '3.1.', '3.10.', false],
  ['en', 'de', '3.1.', '3.10.', false],
  ['de-CH', 'de-CH', '3.1.', '3.10.', false],
  ['de-CH', 'de-CH', '0.5', '0.50', true],
  ['en', 'de', '2,5 €', '2.50 €', true],
  ['en', 'de', '2,5 €', '2,50 €', true],
  ['en', 'de', '1', '1,000', false],
  ['de', 'de', '2.050.000', '2050000', true],
  ['de', 'de', 'Mt 5,3', 'Mt 5,30', false],
  ['es', 'es', '(1,2)', '(1,20)', false],
])('on a page in %s, a teacher who writes %s accepts for %s %s: %s', (language, own, key, typed, isRight) => {
  expect(isSameText(typed, { id: '', optionText: key }, signsOf(language, own))).toBe(isRight)
})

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
  ['Él', 'El', false],
  ['Übung', 'Ubung', false],
])('in French, %s may be written %s: %s', (key, typed, isRight) => {
  expect(isSameText(typed, { id: '', optionText: key }, signsOf('fr'))).toBe(isRight)
})

test.each([
  ['It rains.', ['It rains', 'it rains.']],
  ['كَتَبَ', ['كتب', 'كَتب']],
  ['всё', ['все']],
  ['École', ['Ecole']],
  ['Hügel', ['Huegel']],
])('where case is scored, %s is written in no other way', (key, others) => {
  const judge = (typed: string) => isSameText(typed, { id: '', optionText: key }, signsOf('fr'), true)
  expect([key, ...others].filter(judge)).toEqual([key])
})
