/** @typedef {import('vite').Plugin} Plugin */

/** A `:hover` in a `:not()` hides what a finger, too, has to bring up. */
const HOVER = /:not\([^()]*:hover[^()]*\)|:hover(?![\w-])/g
const BY_MOUSE = ':hover:where(:root:not([data-finger]) *)'

/** Browsers leave what a finger has tapped hovered, so that it seems chosen. Here only a mouse gives things their hover
 * looks: pages note their last pointer, for a board has both. Which rule wins stays the same, as `:where()` counts nothing.
 * @returns {Plugin} */
export function hoverLooks() {
  return {
    name: 'hover-looks',
    config: () => ({ css: { postcss: { plugins: [{ postcssPlugin: 'hover-looks', Once: confineHover }] } } }),
    transformIndexHtml: () => [{ tag: 'script', children: `(${notePointer})()`, injectTo: 'head' }],
  }
}

/** @param {{ walkRules(filter: RegExp, change: (rule: { selector: string }) => void): void }} sheet */
function confineHover(sheet) {
  sheet.walkRules(/:hover/, (rule) => {
    rule.selector = rule.selector.replace(HOVER, (found) => (found === ':hover' ? BY_MOUSE : found))
  })
}

/** It runs in the page, where nothing else of this file is. */
function notePointer() {
  /** @param {PointerEvent} event */
  const note = ({ type, pointerType }) => {
    const isFinger = pointerType !== 'mouse'
    // The page is styled anew, which must not hold up a finger that writes.
    if (!isFinger || type !== 'pointermove') document.documentElement.toggleAttribute('data-finger', isFinger)
  }
  for (const type of /** @type {const} */ (['pointermove', 'pointerup', 'pointercancel'])) {
    addEventListener(type, note, true)
  }
}
