import clsx from 'clsx'
import type { HelpItem } from '#foundation/records/SharedSchemas.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'

export interface HelpMenuItemProps {
  wrapperCls?: string
  item?: Partial<HelpItem> & { target?: string }
  idx?: number
  /** Leads to the entry's own address; else it is a video, which the menu around it shows. */
  isLink?: boolean
  videoUrl?: string
}

/** One entry of a list of help. */
export function HelpMenuItem({ wrapperCls, item = {}, idx = -1, isLink = false, videoUrl = '' }: HelpMenuItemProps) {
  const key = item.url || idx
  const html = HtmlSanitizer.sanitize(item.description ?? '') || '&nbsp;'
  return (
    <li className={clsx('ov-help-menu-item', wrapperCls)}>
      <div className="ov-help-menu-item__container">
        <a
          className="ov-help-menu-item__link"
          rel="noopener noreferrer"
          href={isLink ? item.url : videoUrl}
          target={isLink ? item.target : undefined}
          onClick={isLink ? undefined : (event) => event.preventDefault()}
        >
          <span key={`menu-item-icon-${key}-key`} className={isLink ? undefined : 'p-icon-film'} />
          <span
            key={`menu-item-content-${key}-key`}
            // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitized above
            dangerouslySetInnerHTML={{ __html: html }}
          />
        </a>
      </div>
    </li>
  )
}
