/** @typedef {{ selector: string, source?: object, after(rule: object): void }} Rule */

/** Safari clips from 16 on. Below that, what is cut off there would lie over the page; here it is hidden instead. */
export const clipLooks = { postcssPlugin: 'clip-looks', Once: hideElsewhere }

/** @param {{ walkDecls(name: string, change: (declaration: { value: string, parent?: object }) => void): void }} sheet */
function hideElsewhere(sheet) {
  sheet.walkDecls('overflow', ({ value, parent }) => {
    if (value !== 'clip') return
    const rule = /** @type {Rule} */ (parent)
    const { selector, source } = rule
    const hidden = { selector, source, nodes: [{ prop: 'overflow', value: 'hidden', source }] }
    rule.after({ name: 'supports', params: 'not (overflow: clip)', source, nodes: [hidden] })
  })
}
