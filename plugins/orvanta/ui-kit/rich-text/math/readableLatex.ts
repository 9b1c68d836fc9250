/** The field's LaTeX as the typesetter reads it: places that were left open are empty. */
export function readableLatex(latex: string): string {
  return latex
    .replace(/([_^])\\placeholder\{\}/g, '$1{}')
    .replace(/(\\[a-z]+)\\placeholder\{\}(?=[a-z])/gi, '$1 ')
    .replaceAll('\\placeholder{}', '')
}
