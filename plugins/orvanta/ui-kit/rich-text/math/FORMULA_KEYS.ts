import { SIGNS } from '#foundation/formulas/signs.ts'

/** In the order in which they are offered. */
export const FORMULA_EDITOR_MODE = {
  NUMBERS: 'Numbers',
  MATH: 'Math',
  FUNCTIONS: 'Functions',
  FRACTIONS: 'Fractions',
  GREEK_SYMBOLS: 'Greek Symbols',
  QWERTY: 'QWERTY',
} as const

const rows = (text: string): string[][] =>
  text
    .trim()
    .split('\n')
    .map((row) => row.split(' ').filter(Boolean))

/** The LaTeX of each key, row by row. */
export const FORMULA_KEYS: Record<string, string[][]> = {
  [FORMULA_EDITOR_MODE.NUMBERS]: rows(String.raw`
    7 8 9 + - \times \div
    4 5 6 = < > \ne
    1 2 3 \leq \geq \equiv \approx
    0 . \pi \frac{1}{x} x^2 \sqrt[n]{x}`),
  [FORMULA_EDITOR_MODE.MATH]: rows(String.raw`
    \backslash \bot / | : \therefore \because \angle \forall \measuredangle
    \sphericalangle \llcorner \in \notin \subset \supset \cap \cup \uplus
    \sqcap (...) [...] \{...\} \leftarrow \rightarrow \uparrow \downarrow \pm \mp
    \# @ \% \infty \propto \pounds \$ ? \&
    * \degree`),
  [FORMULA_EDITOR_MODE.FUNCTIONS]: rows(String.raw`
    \sqrt{x} \sqrt[n]{x} \int_{x}^{y}z \sum_{x}^{y}z \sum_{x}y
    \prod_{x}^{x}x \prod_{x}y \int \cos\left(\right) \sin\left(\right)
    \tan\left(\right) \sec\left(\right) \cot\left(\right) \ln\left(\right) \lg\left(\right)
    \underline{xyz} \overline{xyz}`),
  [FORMULA_EDITOR_MODE.FRACTIONS]: rows(String.raw`
    x_y x^{2} x^{2}_y \frac{x}{y} \frac{1}{4} \frac{1}{2} \frac{3}{4} \frac{1}{3} \frac{2}{3} \frac{1}{8}
    \frac{3}{8} \frac{5}{8} \frac{7}{8} = < > \ne \leq \geq \equiv

    \approx \sim`),
  [FORMULA_EDITOR_MODE.GREEK_SYMBOLS]: rows(String.raw`
    \alpha \beta \gamma \delta \epsilon \zeta \eta \theta \iota \kappa
    \lambda \mu \nu \xi \pi \rho \varsigma \sigma \tau \upsilon
    \phi \chi \psi \omega \Gamma \Delta \Lambda \Phi \Pi \Psi
    \Sigma \Theta \Upsilon \Xi \Omega`),
}

export const LETTER_ROWS = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm']

/** Without the gap that follows the comma of a list. */
export const DECIMAL_COMMA = '{,}'

export const SPACE = '\\ '

/** Those whose face isn't the sign that they are read as. */
const FACES: Record<string, string> = { '\\times': '×', '\\div': '÷', '\\sqrt': '√', '\\backslash': 'backslash' }

/** Greek letters are read by their names. */
function signOf(name: string): string {
  const sign = SIGNS.get(name) ?? name
  return /\p{L}/u.test(sign) ? name : sign
}

/** How a key is read out. A screen reader names signs in its own language; what is built of several is put in a line. */
export function nameOf(key: string): string {
  return key
    .replace(/\\frac\{(.+)\}\{(.+)\}/, '$1/$2')
    .replace(/\\(?:left|right)\b/g, '')
    .replace(/\\[a-z]+/g, (name) => FACES[name] ?? signOf(name))
    .replace('√[n]', 'ⁿ√')
    .replace(/\^\{?2\}?/, '²')
    .replace(/\\([{}])|[\\{}]/g, (_, brace = ' ') => brace)
    .trim()
}

/** What a key writes: the letters and dots on its face are places to be filled in, and an x below a power or an index is what stands before. */
export function templateOf(key: string): string {
  return key
    .replace(/^x(?=[_^])/, '')
    .replace(/_y$/, '_{#?}')
    .replace(/([{[])[nxyz]+([}\]])/g, '$1#?$2')
    .replace(/\}[xyz]$/, '}')
    .replace(/^(\\?.)\.{3}(\\?.)$/, '\\left$1#?\\right$2')
    .replace('(\\right', '(#?\\right')
}
