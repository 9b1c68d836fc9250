/*
 * Draws a document on a card, either through the viewer that guests supplies or, in thumbnail
 * modes and while there is no viewer, as the still picture of one page with a titled placeholder
 * to fall back on. findPages first turns the component's blob and resource record into addresses
 * and flags, and all of them but the still picture's go on to the viewer. Page turns travel the
 * other way, to onPageDidTurn together with the model.
 */
import { type CSSProperties, Suspense } from 'react'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { MediaPlaceholder } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { cleanURL } from '../../model/MediaUrl.ts'
import { CardComponentWrapper, cardSizeIfUnsized } from '../card/CardComponentWrapper.tsx'
import { guests } from '../card/guests.ts'
import { THUMB_MODES } from '../card/modes.ts'
import type { ViewProps } from '../card/ViewProps.ts'
import { mediaAddress } from './addresses.ts'
import { growthOf } from './growthOf.ts'
import { StillPicture } from './StillPicture.tsx'

/** They leave most of the document in sight. */
const BUTTONS = { size: 44, least: 36, share: 0.2 }

export interface DocumentViewerProps {
  /**
   * The thumbnail's address for a local file. Otherwise the document's own, which points at page 1
   * if it contains "?resourceId".
   */
  url: string
  /** With "&pageNumber=" and a number from 1, the picture of a page. */
  basePageUrl: string
  convertedPages?: number
  /**
   * True for a server document without a resource id, and for a local file that got no page
   * address.
   */
  isExternal: boolean
  /** A file on this computer, in the desktop shell. */
  isLocal: boolean
  interactiveEnable?: boolean
  /**
   * What view.pages finds for the model goes before the page stored in the blob.
   */
  openPage?: number
  onPageDidChange?: (page: number) => void
}

export function DocumentComponentView(view: ViewProps) {
  const { interactiveEnable, mode, model, onPageDidTurn } = view
  const { stillPage, ...pages } = findPages(view)
  // While it is built it looks as it will be presented.
  const Viewer = THUMB_MODES.has(mode) ? undefined : guests.DocumentViewer
  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)}>
      {Viewer ? (
        <div
          className={interactiveEnable ? 'ov-live-content' : 'ov-still-content'}
          style={{ '--ov-pager-zoom': growthOf(view, BUTTONS) } as CSSProperties}
        >
          {/* The component keeps its place while the viewer's code comes. */}
          <Suspense>
            <Viewer
              {...pages}
              interactiveEnable={interactiveEnable}
              openPage={view.pages?.find(model) ?? model.blob.openPage}
              onPageDidChange={(page) => onPageDidTurn?.(model, page)}
            />
          </Suspense>
        </div>
      ) : (
        <div className="document-image-container">
          <StillPicture address={stillPage}>
            <MediaPlaceholder icon="p-icon-file-text" label={model.blob.title} />
          </StillPicture>
        </div>
      )}
    </CardComponentWrapper>
  )
}

export function findPages(view: Pick<ViewProps, 'model' | 'context' | 'urlPrefix'>) {
  const { blob, resource } = view.model
  const { url = '', thumbnail = '', serverDomain } = blob
  // The resource record's count wins, even a 0, since only null or undefined falls through to the
  // blob.
  const convertedPages = resource?.convertedPages ?? blob.convertedPages
  if (url.startsWith('file://')) {
    const [basePageUrl, stillPage] = [mediaAddress(url), mediaAddress(thumbnail)]
    return { url: stillPage, stillPage, basePageUrl, convertedPages, isExternal: !basePageUrl, isLocal: true }
  }
  const id = resource?.id ?? blob.resourceId
  const otherServer = view.context === 'marketplace' ? AppConfig.getMarketplaceUrl() : view.urlPrefix
  // A serverDomain is used as it stands; the other choices get "/fundara" added.
  const server = serverDomain || `${otherServer || Environment.url}/fundara`
  const pagesById = mediaAddress(`${server}/resource/downloadResourcePage?resourceId=${id}`)
  const pagesByUrl = url.replace('downloadResourceFile', 'downloadResourcePage')
  const address = Environment.normalizeUrl(pagesByUrl || thumbnail)
  // The replacement matters when the url is empty and the thumbnail took its place, since
  // pagesByUrl has had it already. Either way "downloadResourceFile?resourceId=7" ends as
  // "downloadResourcePage?resourceId=7&pageNumber=1".
  const pageOne = `${address.replace('downloadResourceFile', 'downloadResourcePage')}&pageNumber=1`
  return {
    url: cleanURL(address.includes('?resourceId') ? pageOne : address),
    basePageUrl: mediaAddress(pagesByUrl, view.urlPrefix) || pagesById,
    // Nobody may have counted them yet: the server draws the page when it is asked for.
    stillPage: id && pagesById ? `${pagesById}&pageNumber=${blob.openPage ?? 1}` : undefined,
    convertedPages,
    isExternal: !id,
    isLocal: false,
  }
}
