import { UserStore } from '#foundation/users/UserStore.ts'
import type { DocumentViewerProps } from '#lesson/stage/views/DocumentComponentView.tsx'
import { webAddress } from './mediaAddresses.ts'
import { PageViewer, WithoutPage } from './PageViewer.tsx'

/** A document on a card. One that lies neither at a school nor in the lesson's file has no pages. */
export default function CardDocumentViewer(props: DocumentViewerProps) {
  const { basePageUrl, convertedPages, isExternal, isLocal, openPage, onPageDidChange } = props
  const fileUrl = isLocal ? undefined : basePageUrl.replace('downloadResourcePage', 'downloadResourceFile')
  // Only a school can be asked for pages that nobody has counted.
  const total = convertedPages || (isLocal ? 1 : 0)
  return (
    <div className="ov-card-document">
      {isExternal ? (
        <WithoutPage fileUrl={webAddress(fileUrl)} />
      ) : (
        <PageViewer
          {...{ basePageUrl, total, fileUrl, onPageDidChange }}
          firstPage={openPage}
          keepsReason={!UserStore.isStaff()}
        />
      )}
    </div>
  )
}
