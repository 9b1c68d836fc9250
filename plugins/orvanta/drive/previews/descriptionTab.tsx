import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { PreviewItem, PreviewProps } from './PreviewItem.ts'
import { PreviewMessage } from './PreviewMessage.tsx'
import { viewOf } from './viewOf.tsx'

type EmptyText = keyof typeof lang.drive.details.preview.empty

/** The tab that shows a rich text of an item: what `read` gives, by default its description unless that is blank. */
export function descriptionTab<Item extends Pick<PreviewItem, 'description'> = PreviewItem>(
  read: (item: Item) => string | undefined | false = ({ description }) => description?.trim(),
  whenEmpty: EmptyText = 'description',
) {
  return viewOf(({ itemData }: PreviewProps<Item>) => <Description text={read(itemData) || ''} whenEmpty={whenEmpty} />)
}

function Description({ text, whenEmpty }: { text: string; whenEmpty: EmptyText }) {
  if (!text) return <PreviewMessage icon="p-icon-file-text" text={lang.drive.details.preview.empty[whenEmpty]} />
  return <SanitizedHtml isBlock wrapperCls="ov-preview-text mod-page" text={text} />
}
