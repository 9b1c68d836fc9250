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
