import '../styles/card-fonts.css'
import clsx from 'clsx'
import { Observer } from 'mobx-react-lite'
import type { ClipboardEvent, KeyboardEvent, MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import '../rich-text/math/typesetter.ts'

export interface SanitizedHtmlProps extends BaseProps {
  text?: string
  wrapperCls?: string
  /** A block of its own, not a piece of the line around it. */
  isBlock?: boolean
  /** Only the first paragraph, without pictures, lists and tables. */
  textFriendly?: boolean
  /** This and the following are for blocks only. */
  contentEditable?: boolean
  placeholder?: string
  onKeyUp?: (event: KeyboardEvent) => unknown
  onPaste?: (event: ClipboardEvent) => unknown
  onClick?: (event: MouseEvent) => unknown
}

/** Shows rich text of users and lessons safely. */
export class SanitizedHtml extends BaseComponent<SanitizedHtmlProps> {
  static override readonly defaultProps: SanitizedHtmlProps = {
    ...BaseComponent.defaultProps,
    text: '',
    wrapperCls: '',
    isBlock: false,
    textFriendly: false,
    contentEditable: false,
  }

  override render(): ReactNode {
    // Draws again when the typesetter has come.
    return <Observer>{() => this.renderText()}</Observer>
  }

  private renderText() {
    const className = clsx(this.props.wrapperCls, 'ov-rich-text')
    const { text = '', isBlock, textFriendly, contentEditable, placeholder } = this.props
    const { onKeyUp, onPaste, onClick } = this.props
    const safe = HtmlSanitizer.sanitize(text, { inLine: !isBlock })
    const content = { __html: textFriendly ? toPlainParagraph(safe) : safe }
    if (!isBlock) {
      // biome-ignore lint: sanitized; the owner listens to presses on the text's own links
      return <span className={className} onClick={onClick} dangerouslySetInnerHTML={content} />
    }
    return (
      // biome-ignore lint/a11y: as above
      <div
        className={className}
        contentEditable={contentEditable}
        suppressContentEditableWarning
        data-placeholder={placeholder}
        onClick={onClick}
        onKeyUp={onKeyUp}
        onPaste={onPaste}
        // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitized
        dangerouslySetInnerHTML={content}
      />
    )
  }
}

/** The first paragraph of sanitized HTML, as words alone. */
function toPlainParagraph(html: string): string {
  const fragment = parseHtml(HtmlSanitizer.isHtmlString(html) ? html : `<p>${html}</p>`)
  for (const element of fragment.querySelectorAll(':scope > * :is(img, ul, table)')) element.remove()
  const { firstChild } = fragment
  return firstChild && 'innerHTML' in firstChild ? `<p>${firstChild.innerHTML}</p>` : html
}
