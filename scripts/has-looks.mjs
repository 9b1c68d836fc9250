/** @typedef {{ selector: string, parent?: object, error(text: string): Error }} Rule */

/** Whatever is put into a page, browsers ask which `:has()` it could change, and style anew all that such a rule may mean:
 * a whole page, for as long as its tab is open, if it is the document that has something, or if what is styled by it has no
 * name of its own. They do the same with all that follows a new element if a rule styles whatever stands beside another, and with
 * all that is in a moved one if a rule styles whatever is within certain inline styles. This takes none of these.
 * @param {{ walkRules(filter: RegExp, look: (rule: Rule) => void): void }} sheet */
export function refuseWide(sheet) {
  sheet.walkRules(/:has\(|\*/, (rule) => {
    // A page is styled for paper once.
    const { params } = /** @type {{ params?: string }} */ (rule.parent ?? {})
    if (params === 'print' || !stylesWidely(rule.selector)) return
    throw rule.error('Browsers would style the whole page anew at each change: see scripts/has-looks.mjs')
  })
}

const NAME = /[.#[]/

/** @param {string} selector */
export function stylesWidely(selector) {
  if (/([~+]|\[style[^\]]*\]) ?\*(?= ?([,)]|$))/.test(selector)) return true
  let flat = selector
  for (let before = ''; before !== flat; ) {
    before = flat
    flat = flat.replace(/:([\w-]+)\(([^()]*)\)/g, (_, kind, within) => {
      if (kind === 'has' || within.includes('|has')) return '|has'
      return /^(is|where)$/.test(kind) && within.split(',').every((/** @type {string} */ one) => NAME.test(one))
        ? '.one'
        : ''
    })
  }
  return flat.split(',').some((one) => {
    const parts = one.trim().split(/[\s>+~]+/)
    const owner = parts.findIndex((part) => part.includes('|has'))
    const styled = parts.slice(owner + 1)
    const isNamed = NAME.test(parts[owner] ?? '') || /^(?!html|body)[a-z]/.test(parts[owner] ?? '')
    return owner >= 0 && styled.length > 0 && !(isNamed && styled.every((part) => NAME.test(part)))
  })
}
