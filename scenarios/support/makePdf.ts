import { deflateSync } from 'node:zlib'

/** A PDF document with a page for each colour ("1 0 0" is red), with lines of text on it, and over it what is `drawn`. */
export function makePdf(colors: string[], lines = 3, drawn = ''): Buffer {
  const pageNumber = (place: number) => 4 + 2 * place
  const kids = colors.map((_, place) => `${pageNumber(place)} 0 R`).join(' ')
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${colors.length} >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...colors.flatMap((color, place) => {
      const text = Array.from(
        { length: lines },
        (_, line) => `(Page ${place + 1}, line ${line}: angles of a triangle) Tj T*`,
      )
      const content = `${color} rg 0 0 595 842 re f 0 g BT /F1 11 Tf 14 TL 60 780 Td ${text.join(' ')} ET ${drawn}`
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${pageNumber(place) + 1} 0 R /Resources << /Font << /F1 3 0 R >> >> >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ]
    }),
  ]
  let text = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    const place = text.length
    text += `${index + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map((place) => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  const start = text.length
  text += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${table}`
  text += `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`
  return Buffer.from(text, 'latin1')
}

/** A black picture over the whole page. It has a byte for each ten thousand of its pixels. */
export function blackPicture(side: number): string {
  const pixels = deflateSync(Buffer.alloc((side * side) / 8)).toString('latin1')
  return `q 595 0 0 842 0 0 cm BI /W ${side} /H ${side} /BPC 1 /CS /G /F /Fl ID ${pixels} EI Q`
}

/** The same document, which from now on asks for a password that nobody knows. */
export function lockPdf(pdf: Buffer): Buffer {
  const [owner, user] = ['41', '42'].map((byte) => `<${byte.repeat(32)}>`)
  const lock = `/ID [<01> <01>] /Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O ${owner} /U ${user} >>`
  return Buffer.from(pdf.toString('latin1').replace('/Root 1 0 R', `$& ${lock}`), 'latin1')
}
