/*
 * Checks which spellings of an answer count as the same and which don't, for isSameFormula on rich
 * text and, in the later tables, for isSameText on bare strings as well. The tables give an
 * accepted answer with spellings that must pass and spellings that must fail. Each test runs its
 * spellings through the comparison and expects exactly the right ones back, so leniency in one
 * place can't quietly let in a wrong answer elsewhere. The signs handed over with each call decide
 * what commas, points and linking words mean, which is why some tables name a language per row or
 * per verdict. The last tests cover very long and deeply nested input, and a student and a teacher
 * with different languages.
 */
import { describe, expect, test } from 'vitest'
import { TYPED_FORMULAS } from '#ui-kit/rich-text/math/TYPED_FORMULAS.ts'
import { isSameText } from './shortTexts.ts'
import { isSameFormula, signsOf } from './typedAnswers.ts'

/**
 * Wraps LaTeX in the span that withPowers looks for. Only inside that span does it put braces
 * around a single raised sign before a letter: e^kt becomes e^{k}t, so the t stays on the line.
 * The < has to be escaped, as withPowers takes the formula to end at the next <, and x<5 would be
 * cut off after the x.
 */
const formula = (latex: string) =>
  `<p><span class="mathquill-embedded-latex">${latex.replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</span></p>`
/**
 * Plain typing as a paragraph without the formula span, so powers get no braces here and x^ab may
 * still be meant as x^(ab). Escaping keeps the < of x < 5 from being read as the start of a tag.
 */
const text = (words: string) => `<p>${words.replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</p>`

/** Each line is one answer: by the keypad, by the keys of the formula field, and as plain text. No two are the same. */
const ANSWERS = [
  [formula('x\\leq5'), formula('x\\le5'), text('x <= 5'), text('x≤5'), text('x≦5'), 'x\\le5'],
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
  [formula('50\\%'), text('50%'), text('50 %'), text('%50'), formula('\\%50'), text('٥٠٪')],
  [formula('90\\degree'), formula('90^\\circ'), formula('90^{\\circ}'), text('90°'), text('90º')],
  [formula('2\\pi r'), formula('2.\\pi.r'), text('2πr'), text('2 pi r'), text('2.π.r')],
  [formula('f^{\\prime}\\left(x\\right)'), text("f'(x)")],
  [
    formula('y^{\\doubleprime}'),
    formula('y^{\\prime}^{\\prime}'),
    formula('y^{\\prime\\prime}'),
    text("y''"),
    text('y″'),
    text('y”'),
  ],
  [formula('3\\times4'), formula('3\\cdot4'), text('3×4'), text('3✖\ufe0f4'), text('3*4'), text('3 · 4'), text('3x4')],
  [formula('2^3\\times3^2'), formula('2^3x3^2'), text('2³·3²'), text('2³x3²')],
  [formula('6\\div3'), formula('\\frac63'), text('6÷3'), text('6➗3'), text('6/3')],
  [formula('\\left\\lbrack0;1\\right\\rbrack'), text('[0;1]')],
  [formula(']0;1\\left\\lbrack\\right.'), formula(']0;1\\lbrack'), text(']0;1[')],
  [formula('\\left\\lbrack0;1\\right\\lbrack'), text('[0;1[')],
  [formula('\\left(1\\left|2\\right.\\right)'), text('(1|2)')],
  [formula('\\left\\lbrace x\\,\\middle{\\vert}\\,x>2\\right\\rbrace'), text('{x|x>2}')],
  [formula('x\\in\\mathbb{R}'), text('x∈ℝ')],
  [formula('x\\in A'), text('x in A'), `<p>x in ${formula('A')}</p>`],
  [formula('\\emptyset'), formula('\\varnothing'), text('∅')],
  [formula('x\\thickapprox5'), formula('x\\approx5'), text('x≈5')],
  [formula('1,2,\\ldots'), text('1,2,...'), text('1,2,…')],
  [formula('x^2'), formula('x^{2}'), text('x²'), text('x^2'), '<p>x<sup>2</sup></p>'],
  [formula('2^{10}'), formula('2^10'), text('2^10'), text('2¹⁰')],
  [formula('H_2O'), text('H₂O'), text('H2O'), '<p>H<sub>2</sub>O</p>'],
  [formula('\\log_28'), text('log₂8'), text('log₂ 8'), text('log2(8)')],
  [text('log 28')],
  [formula('\\log_2x'), formula('\\log_2\\left(x\\right)'), text('log₂ x'), text('log2(x)')],
  [formula('\\frac{a}{bc}'), text('a/(bc)')],
  [formula('\\frac{a}{\\frac bc}\\cdot d'), text('(a/(b/c))*d')],
  [text('a*d/(bc)')],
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
  [formula('\\frac{3}{4}m2'), text('3/4 m²')],
  [formula('5\\frac{m}{s^2}'), formula('\\frac{5m}{s^2}'), text('5 m/s²'), text('5m/s^2')],
  [formula('\\$5'), text('$5')],
  [formula('-5'), text('−5'), text('–5'), text('- 5')],
  [formula('\\left\\{1,2\\right\\}'), text('{1, 2}'), text('{1,2}')],
  [formula('\\left(1,2\\right)'), text('(1, 2)')],
  [formula('2+3'), text('2 + 3')],
  [formula('2x+1'), formula('2\\cdot x+1'), text('2*x + 1')],
  [formula('2xy\\left(x+1\\right)'), text('2*x*y*(x+1)')],
  [formula('3\\left(x-1\\right)'), text('3·(x-1)')],
  [formula('AB\\parallel CD'), text('AB∥CD'), text('AB // CD')],
  [formula('\\Delta ABC'), text('△ABC')],
  [formula('a\\sim b'), formula('a\\~ b'), text('a~b'), text('a ~ b')],
  [formula('7\\frac{}{}'), formula('7'), formula('\\sqrt[]{}7^{}'), text('7')],
  [formula('\\frac{}7')],
  [
    formula('A\\Leftrightarrow B'),
    formula('A\\rightleftharpoons B'),
    text('A⇌B'),
    text('A <-> B'),
    text('A⇄B'),
    text('A<=>B'),
  ],
  [text('A -> B')],
  [
    formula('x_1=2;x_2=3'),
    formula('x_2=3\\land x_1=2'),
    text('x1=2, x2=3'),
    text('x₂=3 ∨ x₁=2'),
    '<p>x₁=2</p><p>x₂=3</p>',
  ],
  [text('x1=3, x2=2')],
  [text('x=2')],
  [text('x=2 ∧ y=3'), formula('y=3;x=2'), text('x=2, y=3')],
  [text('x=2, y=4; x=3, y=1')],
  [text('x=2, y=1; x=3, y=4')],
  [text('x=2 ∨ y=3')],
  [text('x>2 ∧ x<5')],
  [text('x>2 ∨ x<5')],
  [text('x≠2 ∧ x≠3')],
  [text('x≠2 ∨ x≠3')],
  [formula('5!=120'), text('5! = 120'), text('5!=120')],
  [text('5≠120')],
  [formula('2n+1\\ne0'), text('2n+1!=0'), text('2n + 1 != 0')],
  [text('5')],
  [text('12')],
  [text('1, 2')],
]

// The whole table has to hold in each of these languages: ٥٠٪ is right for 50% on an English page
// too, not just on an Arabic one. signsOf gets one language here, which then stands for student
// and teacher alike. A spelling whose number changes its value with the language, such as 3,125,
// doesn't belong in ANSWERS but in the table with a verdict per language.
describe.each(['en', 'de', 'tr', 'ar'])('in %s', (language) => {
  const signs = signsOf(language)
  const isSame = (typed: string, optionText: string) => isSameFormula(typed, { id: '', optionText }, signs)

  // Vitest spreads a row into arguments, so the rest parameter gathers its spellings again and %s
  // shows the first. A row with a single spelling is there for the others' sake: log 28 must not
  // pass for log₂8.
  test.each(ANSWERS)('%s is right however it is typed, and no other answer is', (...spellings) => {
    // Tries each spelling as the key with each as the typed answer, itself included, so a row of
    // six makes 36 comparisons. Both directions are needed because isSameNotation treats its two
    // sides differently: indices are sought in the key by INDEX but in the typed text by the
    // stricter CLEAR_INDEX, and only the typed side is read a second time with dropsZeros.
    const missed = spellings.flatMap((key) => spellings.filter((typed) => !isSame(typed, key)))
    // Holds the answers of all the other rows against this row's first spelling alone, which keeps
    // the number of comparisons down. As each row has its turn, two rows still meet with either
    // one as the key. The index needs at least one spelling in each row.
    const mistaken = ANSWERS.flat().filter((other) => !spellings.includes(other) && isSame(other, spellings[0]!))
    // Both lists go into one assertion, so a failure names the spellings wrongly refused and those
    // wrongly accepted together, where two assertions would stop at the first.
    expect({ missed, mistaken }).toEqual({ missed: [], mistaken: [] })
  })
})

/** What the keypad writes, what students type for it, and what isn't the same. */
test.each([
  ['x=-3', ['x=(-3)', '(x=-3)', 'x = −3'], ['x=3']],
  ['x=\\pm3', ['x=±(3)', 'x=+-3'], ['x=3', 'x=-3']],
  ['x=3', ['x=+3', 'x=(+3)', '\u0445=3', '\u03c7=3'], ['x=-3', 'x=±3']],
  ['5-3', ['+5-3'], ['5-(+3)', '5+(+3)']],
  ['\\$2.50', ['$2.50', '2.50$', '2.50 $'], ['2.50', '€2.50', '$25']],
  ['3x-2', ['3x+(-2)', '(3x)-2', '3*x-(2)'], ['3(x-2)', '3x(-2)', '3x-(-2)']],
  ['2x+1', ['(2x)+1', '2*(x)+1', '(2x+1)'], ['2(x+1)']],
  ['x+1', ['(x+1)', '((x+1))'], ['|x+1|']],
  ['\\frac23x', ['(2/3)x', '2/3x', '2x/3', '⅔·x', '(2x)/3'], ['2/(3x)', '3/2x']],
  ['\\frac34', ['(3)/(4)'], ['3/(/4', '/4']],
  // As the field writes it with blanks and without.
  ['\\frac{senx}{\\cos x}', ['\\ sen\\ \\frac{x}{\\cos x}'], ['\\frac{\\cos x}{senx}']],
  ['\\frac x2', ['½x', '(1/2)*x', 'x/2'], ['1/(2x)', '2x']],
  ['-\\frac34', ['(-3)/4', '-(3/4)', '(-3/4)', '-¾'], ['3/4', '3/4-']],
  ['2\\frac34', ['2 3/4', '(2 ¾)'], ['2*3/4', '23/4', '11/4']],
  ['\\frac43\\pi r^3', ['4/3πr³', '(4/3)*pi*r^3', '4πr³/3'], ['4/(3πr³)', '3/4πr³']],
  ['\\frac{\\left(a+c\\right)h}{2}', ['(a+c)/2*h', '((a+c)·h)/2', '½(a+c)h'], ['a+c/2*h']],
  ['\\frac{-b\\pm\\sqrt{b^2-4ac}}{2a}', ['(-b±sqrt(b²-(4ac)))/(2*a)'], ['(-b±sqrt(b²-4ac))/2*a', '-b±√(b²-4ac)/(2a)']],
  ['\\frac{\\frac ab}c', ['(a/b)/c', 'a/b/c'], ['a/(b/c)', 'a/(bc)']],
  ['\\left(x+1\\right)^2', ['((x+1))²', '(x+1)^(2)'], ['x+1²', '(x+1)2']],
  ['\\left(-2\\right)^2', ['(-2)²'], ['-2²', '-(2²)']],
  ['6xy', ['(6x)y', '6(xy)', '6·x·y'], ['6x+y']],
  ['x^3y^2', ['(x^3)(y^2)', 'x³*y²'], ['(xy)^5', 'x^(3y²)']],
  ['\\sin^2x', ['(sin x)²', 'sin(x)^2', 'Sin²(x)'], ['sin(x²)', 'sin 2x']],
  ['\\sin^{-1}x', ['sin^-1(x)'], ['1/sin x']],
  ['\\sqrt[3]8', ['³√8', '³√(8)'], ['3√8']],
  ['2\\sqrt3', ['2(√3)', '2*sqrt(3)'], ['√(2*3)']],
  ['2\\left|x\\right|', ['2*|x|', '2|(x)|'], ['2x']],
  ['3\\left(x-1\\right)', ['3[x-1]', '(3)(x-1)', '3(x-1'], ['3x-1']],
  ['f\\left(x\\right)=2x', ['f(x)=(2x)'], ['fx=2x']],
  ['\\left(2,-3\\right)', ['(2,(-3))'], ['2,-3', '(-3,2)']],
  ['\\left(2,3\\right)', ['(2, 3)'], ['2.3', '2,3']],
  ['\\left(-2,3\\right)', ['(-2, 3)'], ['-2.3', '-2,3']],
  ['\\left(A\\cup B\\right)\\cap C', ['(A∪B)∩C'], ['A∪B∩C', 'A∪(B∩C)']],
  ['\\left]-\\infty;2\\right]', [']-∞;(2)]'], ['[-∞;2]']],
  ['12:\\left(3\\cdot2\\right)', ['12:(3*2)'], ['12:3*2']],
  ['\\left(2\\cdot3\\right)\\cdot4', ['(2*3)*4'], ['2*(3*4)']],
  ['a-\\left(b+c\\right)', ['(a)-(b+c)'], ['a-b+c', 'a-b-c']],
  ['60\\frac{km}h', ['60 (km/h)', '60km/h'], ['60 km h']],
  ['12\\text{ cm}^2', ['12 cm²', '(12 cm²)', '12cm2'], ['12 cm', '(12 cm)²']],
  ['9.81\\frac m{s^2}', ['9.81 m/s²', '9.81 m/s2'], ['9.81 m/s', '9.81 m/2s']],
  ['5m^2', ['5m²', '5m2'], ['5m₂']],
  ['\\frac{m_1}{m_2}', ['m1/m2', 'm₁/m₂'], ['m1/m²', 'm²/m2']],
  ['2\\pi', ['2pi', '2 Pi', '2∙π'], ['2p']],
  ['2e^{2x}', ['2e^2x', '2e^(2x)'], ['2e²x', '2e^2*x']],
  ['e^{-2t}\\left(t+1\\right)', ['e^-2t(t+1)'], ['e^-2(t+1)']],
  ['e^2x', ['e^2x', 'e²x'], ['e^(2x)']],
  ['3x^{2y}', ['3x^(2y)'], ['3x^2y']],
  ['E_{kin}=E_{pot}', ['Ekin=Epot', 'E_kin = E_pot'], ['Epot=Ekin', 'Ek=Ep']],
  ['F_{ab}', ['F_ab', 'Fab'], ['F·a·b', 'Fba']],
  ['F=m\\cdot a', ['F = m x a', 'F=m*a', 'F=ma'], ['F=mxa', 'F=m+a', 'F=m_a']],
  ['E=hf+2', ['𝐸 = ℎ𝑓 + 𝟐'], ['𝐸 = ℎ𝑓²']],
  ['x=3\\lor x=2', ['x=2, x=3', 'x=3;x=2', 'x1=2, x2=3', 'x₁=3 v x₂=2'], ['x=2', 'x1=2', 'x=2, y=3', 'x≠2, x≠3']],
  ['\\left\\lbrace3;2\\right\\rbrace', ['{2; 3}', '{2,3}', '{3,2}'], ['(3;2)', '{3;2;2}', '{3.2}', '3;2']],
  ['\\left\\lbrace1,2,\\ldots\\right\\rbrace', ['{1, 2, ...}'], ['{2,1,...}']],
  ['Ca\\left(OH\\right)_2', ['Ca(OH)2', 'Ca(OH)₂'], ['CaOH2']],
])('%s may be typed with other brackets, and with none that change it', (latex, right, wrong) => {
  // The key comes from the formula field, while the typed answer is plain text, even where a row
  // holds a LaTeX command such as \frac. English signs make the point a decimal sign, so $2.50 is
  // two and a half and must not match $25.
  const isRight = (typed: string) => isSameFormula(text(typed), { id: '', optionText: formula(latex) }, signsOf('en'))
  // Since filter keeps the order, the result equals the right list only if each right spelling
  // passes and no wrong one does. The diff then shows a refused spelling as missing and an
  // accepted wrong one as extra.
  expect([...right, ...wrong].filter(isRight)).toEqual(right)
})

// Each row holds what is typed, the accepted answer, and the verdicts in English and in German.
// For the key 3125, a typed 3,125 is right in English, where the comma groups thousands, and wrong
// in German, where it means 3.125. For the key 3.125 the same 3,125 is wrong in both: English
// reads 3125 against 3.125, and German reads 3.125 against 3125. Typed against itself it is right
// in both, because isSameNotation first compares the texts without any number signs.
test.each([
  ['.5', '0.5', true, true],
  ['2,5', '2.5', true, true],
  ['1 000', '1000', true, true],
  ['3,125', '3125', true, false],
  ['3.125', '3125', false, true],
  ['3,125 g', '3125 g', true, false],
  ['3.125 g', '3125 g', false, true],
  ['3,125', '3.125', false, false],
  ['1,500', '1.5', false, true],
  ['1.500', '1.5', true, false],
  ['3,125', '3,125', true, true],
  ['x=0,5', 'x = .5', true, true],
  ['x=\\left(-1,5\\right)', 'x=-1,5', false, true],
  ['2\\cdot0.50', '2*0.5', true, true],
  ['\\left(\\frac12,\\frac34\\right)', '(1/2,3/4)', true, false],
  ['\\left(\\frac{1}{12},3\\right)', '(1/12,3)', true, false],
  ['2\\left(x-1.5\\right)', '2(x-1,5)', true, true],
  ['x=\\frac12,3', 'x=1/2, 3', true, true],
  ['2; 3; 5; 7', '2, 3, 5, 7', true, true],
  ['1; 2; 4; 12', '1,2,4,12', true, true],
  ['1,2,10', '1,2,1', false, false],
  ['1;5', '1,5', false, false],
  ['i=0,i<5', 'i=0;i<5', false, false],
])('"%s" for %s: in English %s, in German %s', (typed, key, ...verdicts) => {
  // Gives a pair for one language: the formula field's answer against a plain paragraph, then the
  // bare strings through isSameText. What is typed must therefore be readable both as the content
  // of a formula field and as ordinary text.
  const judge = (language: string) => [
    isSameFormula(formula(typed), { id: '', optionText: text(key) }, signsOf(language)),
    isSameText(typed, { id: '', optionText: key }, signsOf(language)),
  ]
  // Each verdict stands for both functions, so true, false becomes [[true, true], [false, false]],
  // with English first. A further language needs a further verdict in each row, or the two arrays
  // differ in length.
  expect(['en', 'de'].map(judge)).toEqual(verdicts.map((verdict) => [verdict, verdict]))
})

/** Without its small signs, an answer is right where nothing else can be meant, in both kinds of question. */
test.each([
  ['20 m²', ['20 m2', '20m^2'], ['20 m', '20 m₂', '202 m']],
  ['7 Mio. km²', ['7 Mio. km2'], ['7 Mio. km']],
  ['½ m²', ['½ m2', '1/2 m2'], ['½ m']],
  ['cm²', ['cm2'], ['cm']],
  ['3 kg/m³', ['3kg/m3'], ['3kg/m']],
  ['9.81 m/s²', ['9.81 m/s2'], ['9.81 m/s']],
  ['5 kg·m²', ['5 kg m2'], ['5 kg m']],
  ['Fe³⁺', ['Fe3+', 'Fe³+', 'Fe^3+', 'Fe^(3+)'], ['Fe2+', 'Fe₃⁺']],
  ['Cu²+', ['Cu2+', 'Cu²⁺'], ['Cu²', 'Cu+2']],
  ['1+x+x²+…', ['1+x+x^2+...'], ['1+x+x²⁺...']],
  ['SO₄²⁻', ['SO42-', 'SO4 2-', 'SO_4^2-'], ['SO43-', 'SO²₄⁻']],
  ['H₃O⁺ + OH⁻', ['H3O+ + OH-', 'H_3O^+ + OH^-'], ['H3O + OH']],
  ['¹⁴C', ['14C'], ['C14', '12C']],
  ['v₀ + v₁²', ['v0 + v1²', 'v_0 + v_1^2'], ['v0 + v12']],
  ['2x₁-x₂+3x₃=7', ['2x1-x2+3x3=7', '2x_1-x_2+3x_3=7'], ['2x1-x2+3x2=7']],
  ['2x1-x2=7', ['2x_1-x_2=7', '2x1-x2=7'], ['2x-x2=7']],
  ['F_R=µ·F_N', ['FR=µ·FN', 'FR=µFN', 'FR = µ x FN'], ['FR=µ·F·N', 'FN=µ·FR']],
  ['µ=F_R/F_N', ['µ=FR/FN'], ['µ=FN/FR']],
  ['P_B(A)=0.3', ['PB(A)=0.3'], ['PA(B)=0.3']],
  ['x_(1,2)=3±2', ['x1,2=3±2'], ['x12=3±2']],
  ['v_t', ['vt', 'vt.'], ['v·t']],
  ['s=v_t·t', ['s=vt·t'], ['s=v·t·t']],
  ['s_i=r·sin 30°', ['si=r*sin(30°)'], ['s=r*sin(30°)']],
  ['a_(n+1)', ['a_{n+1}'], ['an+1', 'a_n+1']],
  ['t_(1/2)=5 d', ['t_1/2=5 d', 't1/2=5 d', 't½=5 d'], ['t=5 d']],
  ['E_(k1)=E_(p2)', ['Ek1=Ep2', 'Ek_1=Ep_2'], ['Ek2=Ep1']],
  ['13₁₀=1101₂', ['13_10=1101_2', '1310=11012'], ['13=1101']],
  ['log_a(b)', ['loga(b)'], ['log(ab)']],
  ['E_(pi)=E_(pf)', ['Epi=Epf'], ['Epf=Epi']],
  ['K_a=[H⁺]·[A⁻]/[HA]', ['Ka=[H+][A-]/[HA]'], ['Ka=[H+]/[HA]']],
  ['n₁·sin α=n₂·sin β', ['n1.sin α=n2.sin β'], ['n2.sin α=n1.sin β']],
  ['CuSO₄·5H₂O', ['CuSO4x5H2O', 'CuSO4 x 5 H2O'], ['CuSO4+5H2O']],
  ['sin θ_c=n₂/n₁', ['sin θc=n2/n1', 'sinθ_c=n_2/n_1'], ['sin θ=n2/n1']],
  ['log₂ x', ['log_2 x'], ['log 2x']],
  ['1010₂=10₁₀', ['1010_2=10_10', '10102=1010'], ['1010=10']],
  ['lim_(x→0) x²=0', ['lim x->0 x^2=0'], ['lim x^2=0']],
  ['W_(A→B)=5 J', ['WA->B=5 J', 'W_A->B = 5 J'], ['WB->A=5 J']],
  ['F=m·g·sin α', ['F=mg sin alpha', 'F=m*g*sinα'], ['F=mg cos alpha']],
  ['F_H=F_G·sin α', ['FH=FG·sin(α)', 'FH = FG x sin α'], ['FG=FH·sin α']],
  ['x₂=3·2=6', ['x2=3x2=6'], ['x3=3x2=6']],
  ['m₂·g·sen α=m₁·a', ['m2·g·sen(α)=m1·a'], ['m1·g·sen(α)=m2·a']],
  ['ATP → ADP+P_i', ['ATP --> ADP + Pi', 'ATP-->ADP+Pi'], ['ADP → ATP+Pi']],
  ['A=π·r²=28 cm²', ['A=pi*r^2=28cm2', 'A = Pi * r² = 28 cm2'], ['A=pi*r^2=28cm']],
  ['A=(5 cm - 2 cm)·4 cm=12 cm²', ['A=(5cm-2cm)*4cm=12cm2'], ['A=(5cm+2cm)*4cm=12cm2']],
  ['F=m₂·a=3·4 N', ['F=m2*a=3x4 N'], ['F=m1*a=3x4 N']],
  ['m₂=5 kg, a=2 m/s²', ['m2=5kg, a=2m/s2', 'm2 = 5 kg, a = 2 m/s2'], ['m1=5kg, a=2m/s2']],
  [
    'Es gilt E_{kin} = E_{pot}',
    ['Es gilt E_kin = E_pot', 'Es gilt Ekin=Epot', 'Es gilt E kin = E pot'],
    ['Es gilt Ekin'],
  ],
  ['1. Mai', ['1.Mai'], ['1 Mai']],
  ['F_R=0.5·F_N', ['FR=0.5.FN', 'FR = 0.5 . FN'], ['FR=0.5+FN']],
  ['min⁻¹', ['min-1'], ['min']],
  ['18 g·mol⁻¹', ['18 g.mol-1'], ['18 g.mol']],
  ['A⁻¹', ['A^-1'], ['A-1']],
  ['2³·3²', ['2³x3²', '2^3x3^2'], ['2³x3', '2³x²']],
  ['∫₀² x² dx', ['∫0^2 x^2 dx'], ['∫0^3 x^2 dx', '∫x^2 dx']],
  ['3·10⁸', ['3.10^8', '3x10^8'], ['3.108', '3,10^8', '310^8']],
  ['1.10²', ['1.10^2'], ['1.102']],
  ['2x²', ['2x^2'], ['2x2']],
  ['α₁+β₁', ['alpha1+beta1'], ['alpha+beta']],
  ['9,8 м/с²', ['9,8 м/с2'], ['9,8 м/с']],
  ['3000 min⁻¹', ['3000 min-1'], ['3000 min']],
  ['kg·m²/s²', ['kg·m2/s2', 'kg m2/s2'], ['kg·m/s2']],
  ['4.2 J g⁻¹ K⁻¹', ['4.2 J g-1 K-1', '4.2 J·g-1·K-1'], ['4.2 J g K']],
  ['2m⁻¹', ['2m^-1'], ['2m-1']],
  ['10⁻³ m', ['10^-3 m'], ['10-3 m']],
  ['E=mc²', ['E=mc^2'], ['E=mc2']],
  ['A=s²', ['A=s^2'], ['A=s2']],
  ['sen 30°', ['sen(30°)'], ['sen 3°']],
  ['F=mg sen α', ['F=mg sen(α)'], ['F=mg cos α']],
  ['sen² x=1', ['sen^2(x)=1'], ['sen(x²)=1']],
  ['2 sen x cos x', ['2senxcosx'], ['2 sen x']],
  ['tg 45°', ['tg(45°)'], ['ctg(45°)']],
  ['v=tg+v₀', ['v=t·g+v0'], ['v=t/g+v0']],
  ['s=tg²', ['s=t·g²'], ['s=(tg)²']],
  ['Cu²⁺+2e⁻→Cu', ['Cu2+ + 2e-->Cu'], ['Cu2+ + 2e->Cu']],
  ['β=55°', ['ß=55°'], ['ss=55°']],
  ['ρ=m/V', ['rho=m/V'], ['p=m/V']],
  ['x²', ['x^2'], ['x2', 'x₂']],
  ['3a²', ['3a^2'], ['3a2']],
  ['10⁻³', ['10^-3'], ['10-3']],
  ['3·10⁻³ A', ['3*10^-3 A'], ['3*10-3 A']],
  ['9.81 m·s⁻²', ['9.81 m.s-2', '9.81 m s^-2'], ['9.81 m.s2']],
  ['0.1 mol dm⁻³', ['0.1 mol dm-3'], ['0.1 mol dm3']],
  ['sp³', ['sp3'], ['sp2']],
  ['10.0.0.1', ['10.0.0.1'], ['10.0.0.10']],
  ['F = m·a', ['F=m.a', 'F = m . a', 'F=ma'], ['F=m+a']],
  ['U·I·cos φ', ['U.I.cos φ'], ['U·I+cos φ']],
  ['Q = m·c·ΔT', ['Q=m.c.ΔT'], ['Q=m.c.T']],
  ['Math.cos(0)', ['Math.cos(0)'], ['Mathcos(0)']],
  ['2*math.pi', ['2·math.pi'], ['2*mathpi']],
  ['z. B. 3', ['z.B. 3'], ['B. 3']],
  ['9:30 a.m.', ['9.30 a.m.', '9:30 am'], ['9.3 a.m.', '9:30 p.m.']],
  ['D = ℝ \\ {0}', ['D=ℝ\\{0}', 'D = R∖{0}'], ['D=ℝ{0}']],
  ['P(A∣B)', ['P(A|B)'], ['P(AB)']],
  ['2 H₂ + O₂ ⟶ 2 H₂O', ['2H2+O2->2H2O'], ['2H2+O2=2H2O']],
  ['1.5.2026', ['01.05.2026', '1.05.2026'], ['1.50.2026', '5.1.2026']],
  ['1.5.2010', ['01.05.2010'], ['1.5.2100']],
  ['3.1.', ['3.1', '03.01.'], ['3.10.', '3.10']],
  ['3.10', ['3.10.'], ['3.1']],
  ['2.5', ['2.50.'], ['25']],
  ['7:30 Uhr', ['7.30 Uhr', '07:30 Uhr'], ['7.3 Uhr']],
  [formula('\\left(2\\left|3\\right|\\right)'), ['(2|3)'], ['(3|2)', '2|3']],
  [formula('SO_4^2-'), ['SO₄²⁻', 'SO42-'], ['SO4-']],
])('%s may be typed %j, and not %j', (optionText, right, wrong) => {
  // Takes either function, as both accept the typed text, the option and the signs in that order.
  // The strings go in without a paragraph around them. An example of what is let through: for 9.81
  // m/s², the 2 of a typed m/s2 becomes a power because a slash stands before the s, giving
  // m/s^(2). The s2 of A=s2 has no slash before it and stays as it is, so it fails for A=s².
  const judge = (isSame: typeof isSameText) =>
    [...right, ...wrong].filter((typed) => isSame(typed, { id: '', optionText }, signsOf('en')))
  // Both functions must agree on each row. The first list in a failure is that of isSameText, the
  // second that of isSameFormula.
  expect([judge(isSameText), judge(isSameFormula)]).toEqual([right, right])
})

/** As the editor keeps what was pasted from a solution sheet. */
test.each([
  ['<em>F</em><sub>G</sub>', ['F_G', formula('F_{G}')], ['G_F', 'F^G']],
  ['F<sub>G</sub> = m·g', ['FG=m*g', 'F_G=mg'], ['FR=m*g', 'F=m*g']],
  ['1s<sup>2</sup> 2s<sup>2</sup> 2p<sup>4</sup>', ['1s2 2s2 2p4', '1s22s22p4', '1s²2s²2p⁴'], ['1s2 2s2 2p5']],
  ['[Ar] 3d<sup>10</sup> 4s<sup>1</sup>', ['[Ar] 3d10 4s1'], ['[Ar] 3d10 4s2']],
  ['6s<sup>2</sup>', ['6s^2'], ['6s2']],
  ['e<sup>−2</sup><em><sup>t</sup></em>', ['e^(-2t)', formula('e^{-2t}')], ['e^(-2)*t', 'e-2t']],
  ['√12·x<sup>2</sup>', ['√12·x²', formula('\\sqrt{12}\\cdot x^2')], ['√1·2x²', '√12·x2']],
  ['10<sup>3</sup>', ['10³', '10^3'], ['103']],
  ['λ<sub>max</sub>=b/T', ['λmax=b/T', formula('\\lambda max=\\frac bT')], ['λ=b/T']],
  ['C<sub>n</sub>H<sub>2n+2</sub>', ['CnH2n+2', formula('CnH2n+2')], ['CnH2n', 'CnHn+2']],
  ['SO<sub>4</sub><sup>2−</sup>', ['SO₄²⁻', 'SO42-'], ['SO43-']],
])('%s in an accepted answer may be typed %j, and not %j', (html, right, wrong) => {
  // withPowers has to turn the tags into signs before anything is compared: F<sub>G</sub> becomes
  // F_(G). In the row with two neighbouring sup tags, SEAM first removes what lies between them,
  // so the exponent is one piece and reads ^(−2t). Without that step the t would be raised
  // separately from the −2. With German signs, a comma in these rows would be a decimal sign.
  const isRight = (typed: string) => isSameFormula(typed, { id: '', optionText: `<p>${html}</p>` }, signsOf('de'))
  // Here the rows are judged whole, plain answers and those built by formula() together.
  expect([...right, ...wrong].filter(isRight)).toEqual(right)
  // Drops the answers built by formula(), which start with a tag. In these tests isSameText is
  // given its typed side as a bare string, never as HTML.
  const typed = [...right, ...wrong].filter((answer) => !answer.startsWith('<'))
  // The key keeps its tags, so isSameText has to cope with sub and sup in an accepted answer just
  // as isSameFormula does.
  const judge = (answer: string) => isSameText(answer, { id: '', optionText: `<p>${html}</p>` }, signsOf('de'))
  // The right list can't be expected as it stands, since it may hold formula() answers that were
  // dropped above. In the first row F_G, G_F and F^G are left, and only F_G may pass.
  expect(typed.filter(judge)).toEqual(typed.filter((answer) => right.includes(answer)))
})

// Turns each entry of TYPED_FORMULAS into a test of its own, with the key as the typed text and
// the value as the LaTeX it stands for. A new entry there is checked here without further work,
// and has to be understood by both comparisons.
test.each(Object.entries(TYPED_FORMULAS))('%s as text is what the field makes of it', (typed, latex) => {
  // Neither side is fixed as the student's, so that the same helper serves both directions.
  const judge = (given: string, key: string) => isSameFormula(given, { id: '', optionText: key }, signsOf('de'))
  // Text typed for a formula key comes first, then a formula typed for a text key. One direction
  // doesn't prove the other, as the typed side and the key go through different readings.
  expect([judge(text(typed), formula(latex)), judge(formula(latex), text(typed))]).toEqual([true, true])
  // Only the direction from text to formula is tried, with the typed text bare and the key still
  // in its span.
  expect(isSameText(typed, { id: '', optionText: formula(latex) }, signsOf('de'))).toBe(true)
})

// The language decides which words link solutions and what a comma means. In German, L={2,3} holds
// the one number 2.3 and can't stand for L={2;3}. For the key x=2 oder x=3, withoutNumbers finds
// the x named twice and strips the numbers from a typed x1=2, x2=3, which leaves x=2, x=3. The key
// x1=2; x2=3 numbers its own solutions, so nothing is stripped, and x1=3; x2=2 stays wrong.
test.each([
  ['en', 'x=2 or x=3', ['x=2, x=3', 'x=3 and x=2'], ['x=2 y x=3']],
  ['de', 'x=2,5 oder x=3', ['x=3; x=2,5.', 'x=2,5 und x=3'], ['x=2, x=5, x=3']],
  ['de', 'x=2 oder x=3', ['x=3 v x=2', 'x1=2, x2=3'], ['x=2 v y=3']],
  ['de', 'x1=2; x2=3', ['x2=3 v x1=2'], ['x1=3; x2=2', 'x=2; x=3']],
  ['de', 'L={2;3}', ['L={3;2}'], ['L=(3;2)', 'L={2,3}']],
  ['de', 's = v·t = 20 m', ['s = v t = 20 m'], ['s = t = 20 m']],
  ['es', 'x=2, x=3', ['x=3; x=2', 'x=3 o x=2'], ['x=2 y x=3']],
  ['zh-CN', 'x=2或x=3', ['x=3，x=2'], ['x=2']],
])('in %s, the solutions %s may be typed %j, and not %j', (language, optionText, right, wrong) => {
  // The row's language has to reach signsOf, as the linking words are looked up by it: oder comes
  // from the disjunction of German, not from a fixed list in the comparison.
  const judge = (isSame: typeof isSameText) =>
    [...right, ...wrong].filter((typed) => isSame(typed, { id: '', optionText }, signsOf(language)))
  // The two kinds of question must agree here as well, with isSameText first.
  expect([judge(isSameText), judge(isSameFormula)]).toEqual([right, right])
})

// Nothing is timed explicitly: the test has to finish, without an exception, and with no answer
// taken for the key.
test('an endless or deeply nested answer holds nobody up', () => {
  // These are 200 000, 1 000 000 and 200 000 signs long. The key below has 603, and differInLength
  // allows at most 200 + 8 · 603 = 5024 beside it, so even without the limit of LONGEST they would
  // be refused before being parsed.
  const endless = ['a', 'sin^1', '1'].map((sign) => sign.repeat(200_000))
  // Dividing by the length of the sign makes each text 900 long: 900 brackets, but 450 times 2^.
  // The lengths used divide 900 evenly; repeat would round a fraction down. A run of 900 opening
  // brackets gets past differInLength, since 900 is less than 30 + 4 · 603 = 2442, and so its
  // nesting is what counts.
  const deep = ['(', '^', '2^', '-', '√', "x'", '1/', '\\frac', '|('].map((sign) => sign.repeat(900 / sign.length))
  const answers = [...endless, ...deep]
  // One that is much shorter would be refused by its length.
  const optionText = `x^2${'+1'.repeat(300)}`
  // An exception from the comparison would end the filter and fail the test. toLine catches what
  // reading, simplifying or writing throws, running out of stack included, and hands back the text
  // as typed, which then simply differs from the key.
  expect(answers.filter((typed) => isSameFormula(typed, { id: '', optionText }, signsOf('de')))).toEqual([])
})

// The German key means three and an eighth. The English student writes that with a point, while
// 3125 is another number altogether.
test("a German teacher's 3,125 is right as 3.125 from a student with an English page, and wrong as 3125", () => {
  // The first language is the student's, the second the teacher's. With signsOf('en') alone, the
  // comma of the key would group thousands and the key would be read as 3125.
  const judge = (typed: string) => isSameFormula(typed, { id: '', optionText: '3,125' }, signsOf('en', 'de'))
  // The second verdict matters as much as the first: a key read by the student's signs would let
  // 3125 through.
  expect([judge('3.125'), judge('3125')]).toEqual([true, false])
})
