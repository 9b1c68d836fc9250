import { cleanRichText } from '../../richText/cleanRichText.ts'

/** Pictures and sounds are attachments. In the text they could make every reader's browser call another site. */
export function cleanPostText(html: string): string {
  return cleanRichText(html).replace(/<\/?(?:img|audio|source)\b[^>]*>/g, '')
}
