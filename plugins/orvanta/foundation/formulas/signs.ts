/**
 * What each sign is also called: by the keypad, by the keys of a formula field, and by who has only letters. What stands
 * before a colon is also drawn as the sign once it is typed in a formula field.
 */
const SPELLINGS: Record<string, string> = {
  '≤': '<= : \\le \\leq \\leqslant =< ≦ ⩽',
  '≥': '>= : \\ge \\geq \\geqslant ≧ ⩾',
  '≠': '!= : \\ne \\neq <>',
  '<': '\\lt',
  '>': '\\gt',
  '→': '--> -> : \\rightarrow \\longrightarrow \\to ⟶',
  '←': '\\leftarrow \\gets',
  '↑': '\\uparrow',
  '↓': '\\downarrow',
  '↔': '<-> : \\leftrightarrow \\longleftrightarrow ⟷',
  '⇌': '\\rightleftharpoons \\leftrightharpoons ⇋',
  '⇄': '\\rightleftarrows \\leftrightarrows ⇆',
  '⇒': '=> : \\Rightarrow \\implies ⟹',
  '⇔': '<=> : \\Leftrightarrow \\Longleftrightarrow \\iff ⟺',
  '≈': '\\approx \\thickapprox ≒',
  '≡': '\\equiv',
  '~': '\\sim \\thicksim \\~ ∼',
  '≅': '\\cong',
  '±': '+- : \\pm +/-',
  '∓': '\\mp',
  '*': '\\times \\cdot \\ast × · ⋅ • ∗ ∙ ✕ ✖\ufe0f ✖',
  '+': '➕',
  '-': '➖',
  '/': '\\div ÷ ⁄ ∕ ➗',
  '∞': '\\infty',
  '°': '\\degree \\circ º ˚ ∘',
  "'": '\\prime ′',
  '∈': '\\in',
  '∉': '\\notin',
  '⊂': '\\subset',
  '⊃': '\\supset',
  '⊆': '\\subseteq',
  '⊇': '\\supseteq',
  '⊄': '\\nsubset',
  '∅': '\\emptyset \\varnothing',
  '∖': '\\backslash \\setminus',
  '∩': '\\cap',
  '∪': '\\cup',
  '∠': '\\angle',
  '⊥': '\\bot \\perp ⟂',
  '∥': '\\parallel \\Vert //',
  '∀': '\\forall',
  '∃': '\\exists',
  '∧': '\\land \\wedge',
  '∨': '\\lor \\vee',
  '¬': '\\neg \\lnot',
  '∝': '\\propto \\varpropto',
  '∴': '\\therefore',
  '∵': '\\because',
  '∂': '\\partial',
  '∫': '\\int',
  '∑': '\\sum',
  '∏': '\\prod',
  $: '\\$',
  '€': '\\euro',
  '£': '\\pounds',
  '¥': '\\yen',
  '…': '\\ldots \\dots ...',
  '|': '\\vert \\mid \\lvert \\rvert ∣',
  '[': '\\lbrack',
  ']': '\\rbrack',
  '\\{': '\\lbrace',
  '\\}': '\\rbrace',
  α: 'alpha : \\alpha',
  β: 'beta : \\beta',
  γ: 'gamma : \\gamma',
  δ: 'delta : \\delta',
  ε: 'epsilon : \\epsilon \\varepsilon ϵ',
  ζ: '\\zeta',
  η: '\\eta',
  θ: 'theta : \\theta ϑ',
  ι: '\\iota',
  κ: '\\kappa',
  λ: 'lambda : \\lambda',
  μ: '\\mu µ',
  ν: '\\nu',
  ξ: '\\xi',
  π: 'pi : \\pi Pi',
  ρ: 'rho : \\rho',
  σ: 'sigma : \\sigma',
  ς: '\\varsigma',
  τ: '\\tau',
  υ: '\\upsilon',
  φ: 'phi : \\phi \\varphi ϕ',
  χ: '\\chi',
  ψ: '\\psi',
  ω: 'omega : \\omega',
  Γ: '\\Gamma',
  Δ: 'Delta : \\Delta \\differencedelta ∆ △ \\triangle',
  Θ: '\\Theta',
  Λ: '\\Lambda',
  Ξ: '\\Xi',
  Π: '\\Pi',
  Σ: 'Sigma : \\Sigma',
  Υ: '\\Upsilon',
  Φ: '\\Phi',
  Ψ: '\\Psi',
  Ω: 'Omega : \\Omega',
}

const spellings = Object.entries(SPELLINGS).flatMap(([sign, names]) =>
  names
    .split(' ')
    .map((name, at, all) => ({ sign, name, isDrawn: at < all.indexOf(':') }))
    .filter(({ name }) => name !== ':'),
)

/** The sign of each spelling. */
export const SIGNS = new Map(spellings.map(({ name, sign }) => [name, sign]))

/** Any of these spellings, the longest first. */
const anyOf = (some: typeof spellings) =>
  some
    .map(({ name }) => name)
    .sort((one, other) => other.length - one.length)
    .map(toPattern)
    .join('|')

function toPattern(name: string): string {
  // Cu^2+->Zn, and Cu2+-Ionen
  if (name === '+-') return '\\+-(?!>|[A-Z][a-z]{2})'
  return name.replace(/[\\^$*+?.()|{}]/g, '\\$&') + (/^\\[a-z]/i.test(name) ? '(?![a-zA-Z])' : '')
}

const isWord = ({ name }: { name: string }) => /^[a-z]/i.test(name)

export const SPELLING = anyOf(spellings)
/** Letters that few have on their keyboard. */
export const LETTER_NAME = anyOf(spellings.filter(({ sign }) => /^\p{L}$/u.test(sign)))
/** What a formula field draws as one sign: letters that are typed by their names, and signs that a keyboard doesn't have. */
export const DRAWN_WORD = anyOf(spellings.filter((one) => one.isDrawn && isWord(one)))
export const DRAWN_PAIR = anyOf(spellings.filter((one) => one.isDrawn && !isWord(one)))

/** Whether the != at this place tells of a factorial: 5!=120, but not x!=5 nor n!=0. */
export const isFactorial = (text: string, at: number): boolean =>
  /^[\dn)]!=(?! ?0(?![\d.,]))/.test(text.slice(at - 1, at + 5))

/** Phones begin a line with a capital. */
export const FUNCTION = 'arc(?:sin|cos|tan)|[Ss]in|[Cc]os|[Tt]an|[Cc]ot|[Ll]og|[Ll][gn]'
/** In other languages. They may be letters as well, as in v = tg. */
export const LOCAL_FUNCTION = '[Ss]en|[Tt]g|[Cc]o?tg'
/** Behind letters that are the name of a function. */
export const APPLIED = '\u2061'
/** The base in log2(x) and log2 8, which stands on the line where a keyboard has no small digits. */
export const BASE = /\d+(?= ?\(| [\p{L}\p{Co}\d])/uy

export const RAISED = '[⁰¹²³⁴-⁹⁺⁻ⁿ]'
export const LOWERED = '[₀-₉]'
