import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'

export const COMPONENT_FORMAT = 'text/x-component'

export type Pasted =
  | { type: 'image' | 'url' | 'content'; data: string }
  /** A picture that the school doesn't have yet: a file, or a data address. */
  | { type: 'upload'; picture: File | string }
  /** With the components as JSON text, where a lesson's page has copied them. */
  | { type: typeof COMPONENT_FORMAT; data: string }

const IMAGE_ADDRESS = /^(https?:\/\/|\/)\S*\.(gif|giff|jpg|jpeg|png|svg|svgz|webp)$/
const WEB_ADDRESS = /^https?:\/\/(www\.)?[-\w@:%.+~#=]{2,256}\.[a-z]{2,6}\b[-\w@:%+.~#?&/=]*$/
/** As older clipboards hold them. A number from a spreadsheet is JSON too, but a text. */
const COMPONENTS = /^\[\{.*\}\]$/s
/** What a selection leaves on copied markup. */
const SELECTION_COLOR = 'background-color: rgb(221, 221, 221);'

/** What the clipboard holds, as one kind of thing that a card takes. Markup comes as it was copied, for `styleAsNew`. */
export function readClipboard(clipboard: Pick<DataTransfer, 'getData'> & { files: ArrayLike<File> }): Pasted {
  const text = clipboard.getData('text/plain').trim()
  if (text.startsWith('data:image') || IMAGE_ADDRESS.test(text)) return pictureAt(text)
  const picture = Array.from(clipboard.files).find(({ type }) => type.startsWith('image'))
  if (picture) return { type: 'upload', picture }
  if (WEB_ADDRESS.test(text)) return { type: 'url', data: text }
  const components = { type: COMPONENT_FORMAT, data: clipboard.getData(COMPONENT_FORMAT) } as const
  if (COMPONENTS.test(text)) return components

  const markup = clipboard.getData('text/html')
  const cleaned = HtmlSanitizer.clean(markup)
  if (!text && !TextUtils.get(cleaned).trim()) {
    const address = parseHtml(cleaned).querySelector('img')?.getAttribute('src')
    return address ? pictureAt(address) : components
  }
  const lines = text.split(/\r?\n/).map((line) => `<p>${escapeHtml(line) || '<br>'}</p>`)
  return { type: 'content', data: markup.replace(SELECTION_COLOR, '') || lines.join('') }
}

function pictureAt(address: string): Pasted {
  return address.startsWith('data:image') ? { type: 'upload', picture: address } : { type: 'image', data: address }
}
