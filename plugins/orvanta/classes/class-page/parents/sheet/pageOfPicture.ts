/**
 * Writes a small PDF by hand: five numbered objects, a table of where each begins, and a trailer
 * that points to the table. The offsets are counted in bytes while the file grows, so nothing may
 * be put in front of the objects afterwards.
 */
const QUALITY = 0.95

/** A PDF file of one page that a picture fills. The page's size is in points. */
export async function pageOfPicture(canvas: HTMLCanvasElement, page: { width: number; height: number }): Promise<Blob> {
  // The format takes a JPEG as it is.
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', QUALITY))
  if (!picture) throw new Error('The page could not be drawn.')
  // An image in a PDF fills a square of one by one, so this matrix stretches it to the page.
  const drawing = `${page.width} 0 0 ${page.height} 0 0 cm /Picture Do`
  const size = `/Width ${canvas.width} /Height ${canvas.height} /Length ${picture.size}`
  // An object's number is its place here plus one, and references such as "5 0 R" rely on this
  // order.
  const objects = [
    ['<< /Type /Catalog /Pages 2 0 R >>'],
    ['<< /Type /Pages /Kids [3 0 R] /Count 1 >>'],
    [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${page.width} ${page.height}] /Contents 4 0 R`,
      ' /Resources << /XObject << /Picture 5 0 R >> >> >>',
    ],
    [`<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`],
    [
      `<< /Type /XObject /Subtype /Image ${size} /ColorSpace /DeviceRGB /BitsPerComponent 8 /Filter /DCTDecode >>\nstream\n`,
      picture,
      '\nendstream',
    ],
  ]
  let file = new Blob(['%PDF-1.4\n'])
  const places = objects.map((object, index) => {
    // Taken before the object is appended. The header has 9 bytes, so the first entry is
    // 0000000009. An entry must be exactly 20 bytes long, including the space before the line
    // break.
    const place = file.size
    file = new Blob([file, `${index + 1} 0 obj\n`, ...object, '\nendobj\n'])
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`
  const end = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.size}\n%%EOF\n`
  return new Blob([file, table, end], { type: 'application/pdf' })
}
