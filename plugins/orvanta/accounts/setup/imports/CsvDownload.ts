/**
 * Turns rows of text into a CSV data link and has the browser save it through a link element. Both
 * the link and the element are made once and kept, so a later call gets the first ones, whatever
 * text it passes.
 */
type Rows = readonly (readonly string[])[]

/** Offers fixed rows as a file. It escapes nothing, so it is not for what users have written. */
export class CsvDownload {
  readonly dataArray: Rows
  readonly fileName: string
  readonly separator: string
  readonly addQuotes: boolean
  private downloadLink?: string
  private linkElement?: HTMLAnchorElement

  constructor(dataArray: Rows, fileName: string, separator = ',', addQuotes = false) {
    this.dataArray = dataArray
    this.fileName = fileName
    // Joining Zoë and Lind with "," gives Zoë","Lind, and getDownloadLink adds the outer quotes.
    this.separator = addQuotes ? `"${separator}"` : separator
    this.addQuotes = addQuotes
  }

  getDownloadLink(): string {
    const lines = this.dataArray.map((row) => row.join(this.separator))
    const text = lines.map((line) => (this.addQuotes && line ? `"${line}"` : line)).join('\n')
    // btoa throws on characters above 255, so the text is turned into UTF-8 bytes first.
    this.downloadLink ??= `data:text/csv;charset=utf-8;base64,${btoa(String.fromCharCode(...new TextEncoder().encode(text)))}`
    return this.downloadLink
  }

  getLinkElement(text = ''): HTMLAnchorElement {
    const link = { textContent: text, href: this.getDownloadLink(), download: this.fileName }
    this.linkElement ??= Object.assign(document.createElement('a'), link)
    return this.linkElement
  }

  download(removeAfterwards = false): void {
    const link = this.getLinkElement()
    link.hidden = true
    document.body.append(link)
    link.click()
    if (removeAfterwards) link.remove()
  }
}
