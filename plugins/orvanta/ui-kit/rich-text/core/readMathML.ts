/** The LaTeX of a formula that a web page gives as MathML alone. */
export function readMathML(element: Element): string {
  const parts = [...element.children].map(readMathML)
  const [first = '', second = '', third = ''] = parts
  const base = first.length > 1 ? `{${first}}` : first
  switch (element.localName) {
    case 'msup':
    case 'mover':
      return `${base}^{${second}}`
    case 'msub':
    case 'munder':
      return `${base}_{${second}}`
    case 'msubsup':
    case 'munderover':
      return `${base}_{${second}}^{${third}}`
    case 'mfrac':
      return `\\frac{${first}}{${second}}`
    case 'msqrt':
      return `\\sqrt{${parts.join('')}}`
    case 'mroot':
      return `\\sqrt[${second}]{${first}}`
    case 'annotation-xml':
      return ''
    default:
      return parts.length > 0 ? parts.join('') : (element.textContent ?? '').trim().replace(/[%#&_{}]/g, '\\$&')
  }
}
