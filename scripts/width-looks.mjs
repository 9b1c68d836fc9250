/** @typedef {{ params: string, source?: object, clone(changes: object): object, after(rule: object): void }} AtRule */

const BETWEEN = /\((\d+px)\s*<=\s*(width|height)\s*</g
const BELOW = /\((width|height)\s*<\s*(\d+)px\)/g

/** Lets older Safaris, too, have the looks for narrow pages. Below 16.4 they skip the `not (min-width: 650px)` that the
 * build makes of `width < 650px`, and below 16 what asks for a container's width: there the page's own width answers. */
export const widthLooks = { postcssPlugin: 'width-looks', Once: askPlainly }

/** @param {{ walkAtRules(name: RegExp, change: (rule: { params: string }) => void): void }} sheet */
function askPlainly(sheet) {
  sheet.walkAtRules(/^(media|container)$/, (rule) => {
    rule.params = lowerQuery(rule.params)
  })
  sheet.walkAtRules(/^container$/, (found) => {
    const rule = /** @type {AtRule} */ (found)
    const { source } = rule
    const asked = rule.clone({ name: 'media' })
    rule.after({ name: 'supports', params: 'not (container-type: inline-size)', source, nodes: [asked] })
  })
}

/** @param {string} query */
export function lowerQuery(query) {
  return query
    .replace(BETWEEN, '(min-$2: $1) and ($2 <')
    .replace(BELOW, (_, side, size) => `(max-${side}: ${Number(size) - 0.02}px)`)
}
