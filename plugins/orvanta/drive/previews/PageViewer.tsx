import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { RangeSlider } from '#ui-kit/controls/RangeSlider.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { reasonText } from '../uploads/reasonText.ts'
import { PagedFrame } from './PagedFrame.tsx'
import { PreviewMessage } from './PreviewMessage.tsx'
import { useLocalPage } from './useLocalPage.ts'

/** With more pages it would take too many presses to the last. */
const MOST_PRESSES = 10

export interface PageViewerProps {
  /** With "&pageNumber=" and a number from 1, the picture of a page. In the desktop shell, the document's file. */
  basePageUrl: string
  /** Without a number it has one page. With 0 the server is asked why. */
  total?: number
  fileUrl?: string
  /** The page alone. */
  contentOnly?: boolean
  /** Why there is no page is of no use to who can't change it. */
  keepsReason?: boolean
  /** Another one is turned to. */
  firstPage?: number
  onPageDidChange?: (page: number, total: number) => void
}

/** The pages of a flipchart, a document or a spreadsheet, one at a time. */
export function PageViewer({ total = 1, keepsReason, ...props }: PageViewerProps) {
  const { basePageUrl, fileUrl } = props
  const url = basePageUrl.replace('downloadResourcePage', 'pages')
  const { value, hasFailed } = useLoaded(`${url} ${total}`, () =>
    total > 0 ? undefined : RestClient.get<{ convertedPages: number; reason?: string }>({ url }),
  )
  const count = total || value?.convertedPages
  if (count) return <Pages key={basePageUrl} {...props} total={count} />
  if (!value && !hasFailed) return <Waiting />
  const reason = keepsReason ? undefined : value?.reason
  return <WithoutPage text={reason ? reasonText({ key: reason }) : undefined} fileUrl={fileUrl} />
}

/** An office file is converted first, perhaps behind others. */
function Waiting() {
  return (
    <div className="ov-preview-sheet ov-preview-waiting" role="status">
      <LoadingSpinner />
      <p>{lang.drive.details.preview.preparing}</p>
    </div>
  )
}

function Pages(props: PageViewerProps & { total: number }) {
  const { basePageUrl, total, fileUrl, contentOnly, firstPage = 1, onPageDidChange } = props
  const [page, setPage] = useState(Math.min(firstPage, total))
  const [given, setGiven] = useState(firstPage)
  if (given !== firstPage) {
    setGiven(firstPage)
    setPage(Math.min(firstPage, total))
  }
  /** Where the slider is, until it is let go. */
  const [passed, setPassed] = useState<number>()
  const [arrived, setArrived] = useState<{ page: number; isBroken?: boolean }>()
  const local = useLocalPage(basePageUrl.startsWith('file:') ? basePageUrl : undefined, page)
  const shown = local ?? arrived
  const isHere = shown?.page === page
  const address = local ? local.url : `${basePageUrl}&pageNumber=${page}`
  const name = stringFormat(lang.drive.details.preview.documentPageLbl, passed ?? page, total)
  const turnTo = (next: number) => {
    setPassed(undefined)
    setPage(next)
    onPageDidChange?.(next, total)
  }
  const caption =
    total > MOST_PRESSES ? (
      <RangeSlider
        layoutVertical
        label={name}
        min={1}
        max={total}
        value={passed ?? page}
        onRangeChange={setPassed}
        onRangeChangeComplete={turnTo}
      />
    ) : (
      name
    )
  return (
    <PagedFrame {...{ page, total, caption }} pager={contentOnly ? null : undefined} onPageDidChange={turnTo}>
      {isHere && shown.isBroken ? (
        <WithoutPage fileUrl={fileUrl} />
      ) : address ? (
        <img
          className="ov-preview-sheet"
          src={address}
          alt={name}
          aria-busy={!isHere}
          draggable={false}
          onLoad={() => setArrived({ page })}
          onError={() => setArrived({ page, isBroken: true })}
        />
      ) : (
        <Waiting />
      )}
    </PagedFrame>
  )
}

export function WithoutPage({
  text = lang.drive.details.preview.pageFailed,
  fileUrl,
}: {
  text?: string
  fileUrl?: string
}) {
  return <PreviewMessage icon="p-icon-file-pdf-o" text={text} fileUrl={fileUrl} />
}
