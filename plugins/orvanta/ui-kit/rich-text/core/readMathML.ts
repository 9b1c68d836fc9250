/** The LaTeX of a formula that a web page gives as MathML alone, or a word processor in much the same elements, such as m:sSup. */
export function readMathML(element: Element): string {
  // Property elements such as m:ssuppr are dropped so that the parts count by position, the base
  // first. signOf still reads its signs from inside them.
  const parts = [...element.children].filter(({ localName }) => !/^m:\w+pr$/.test(localName)).map(readMathML)
  const [first = '', second = '', third = ''] = parts
  const base = first.length > 1 ? `{${first}}` : first
  const signOf = (sign: string, usual: string) =>
    element.querySelector(`:scope > * > m\\:${sign}`)?.getAttribute('m:val') ?? usual
  // Brings both vocabularies to one name: m:ssup becomes msup and m:f becomes mf, while msup stays
  // as it is.
  switch (element.localName.replace(/^m:s?/, 'm')) {
    case 'msup':
    case 'mover':
      return `${base}^{${second}}`
    case 'msub':
    case 'munder':
      return `${base}_{${second}}`
    case 'msubsup':
    case 'munderover':
      return `${base}_{${second}}^{${third}}`
    case 'mf':
    case 'mfrac':
      return `\\frac{${first}}{${second}}`
    case 'msqrt':
      return `\\sqrt{${parts.join('')}}`
    case 'mroot':
      return `\\sqrt[${second}]{${first}}`
    case 'mrad':
      // The degree comes first here, but second in mroot. An empty one leaves out the brackets, so
      // that a plain square root remains.
      return `\\sqrt${first && `[${first}]`}{${second}}`
    case 'mnary':
      return `${signOf('chr', '∫')}_{${first}}^{${second}}${third}`
    case 'md':
      return `\\left${escapeSigns(signOf('begchr', '('))}${parts.join('|')}\\right${escapeSigns(signOf('endchr', ')'))}`
    case 'mfunc':
      return `\\operatorname{${first}}${second}`
    case 'annotation-xml':
      return ''
    default:
      return parts.length > 0 ? parts.join('') : escapeSigns((element.textContent ?? '').trim())
  }
}

/**
 * Puts a backslash before each sign that LaTeX would take as syntax: 5% becomes 5\%, and an
 * opening brace can follow \left.
 */
const escapeSigns = (signs: string) => signs.replace(/[%#&_{}]/g, '\\$&')
