/** A PDF of our own for the demo and for tests: each page has a heading and lines below it, in Latin letters. */
export function plainPdf(pages: readonly (readonly string[])[], { width = 595, height = 842 } = {}): Buffer {
  // Objects 1 to 3 are the catalog, the page tree and the font. Each page then takes two numbers,
  // its own and its content's: the second page is 6, its content 7.
  const firstPage = 4
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, at) => `${firstPage + at * 2} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((lines, at) => {
      const content = drawLines(lines, width, height)
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Contents ${firstPage + at * 2 + 1} 0 R
/Resources << /Font << /F 3 0 R >> >> >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ]
    }),
  ]
  // The table at the end needs byte offsets. The length of the text serves as one because latin1
  // writes one byte for each character.
  let text = '%PDF-1.4\n'
  const places = objects.map((object, at) => {
    // An entry must be exactly 20 bytes long, hence the padding and the space before the line
    // break.
    const place = `${String(text.length).padStart(10, '0')} 00000 n \n`
    text += `${at + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const size = objects.length + 1
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`
  return Buffer.from(`${text}xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}${end}`, 'latin1')
}

function drawLines([heading = '', ...lines]: readonly string[], width: number, height: number): string {
  // PDF measures heights from the bottom edge: a top of 80 on a page 842 high gives 762. Unescaped
  // parentheses could end the text early.
  const write = (line: string, size: number, top: number) =>
    `BT /F ${size} Tf 56 ${height - top} Td (${line.replace(/[\\()]/g, '\\$&')}) Tj ET`
  return [
    `0.11 0.33 0.55 rg 0 ${height - 130} ${width} 130 re f`,
    `1 g ${write(heading, 36, 80)} 0.1 g`,
    ...lines.map((line, at) => write(line, 20, 200 + at * 64)),
  ].join('\n')
}
