import clsx from 'clsx'
import { type CSSProperties, useState } from 'react'
import { snapshotPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CardComponentWrapper, cardSizeIfUnsized, isUnsized } from '../card/CardComponentWrapper.tsx'
import { THUMB_MODES } from '../card/modes.ts'
import type { ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { mediaAddress, pageAddress } from './addresses.ts'
import { WebContentView } from './WebContentView.tsx'

const WITH_OWN_COVER: string[] = [COMPONENT_TYPE.THREE_D_MODEL, COMPONENT_TYPE.SIMULATION]

/** On the screen, in pixels. A link that has less than the height shows only its words there. */
const LINK = { letters: 16, height: 60 }

/** Web pages, links, embedded HTML, 3D models, simulations and graphing calculators. */
export function WebPageComponentView(view: ViewProps) {
  const { model, urlPrefix, interactiveEnable } = view
  const { url, content, thumbnail, isLink, title } = model.blob
  // A size of 100 that is reached while resizing is meant as it is.
  const [cameUnsized] = useState(() => isUnsized(model))
  // A link's content repeats its address.
  const html = content && /<[a-z]/i.test(content) ? content : undefined
  const address = pageAddress(url || (html ? '' : content), urlPrefix)
  const isOwnCover = thumbnail?.includes('/fundara/') || WITH_OWN_COVER.includes(model.type)
  const pictured = thumbnail || address
  const style = { '--ov-link-letters': `${LINK.letters / view.scaleFactor}px` } as CSSProperties
  const height = toPixels(model.styles.height) ?? view.height
  return (
    <CardComponentWrapper
      view={view}
      measured={cardSizeIfUnsized(view, cameUnsized)}
      className={clsx(height * view.scaleFactor < LINK.height && 'mod-low')}
      style={style}
    >
      <WebContentView
        url={address}
        content={html}
        imgUrl={mediaAddress(isOwnCover ? thumbnail : pictured && snapshotPath(pictured), urlPrefix)}
        isLink={isLink}
        linkTitle={title}
        interactiveEnable={interactiveEnable}
        isThumbnail={THUMB_MODES.has(view.mode)}
      />
    </CardComponentWrapper>
  )
}

/** Widgets and HTML packages: small applications that are made to be framed. */
export function WidgetComponentView(view: ViewProps) {
  const { model, urlPrefix, interactiveEnable } = view
  const { url, thumbnail, title } = model.blob
  const cover = !thumbnail || thumbnail.includes('/fundara/') ? thumbnail : snapshotPath(thumbnail)
  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)}>
      <WebContentView
        isWidget
        url={pageAddress(url, urlPrefix)}
        imgUrl={mediaAddress(cover, urlPrefix)}
        linkTitle={title}
        interactiveEnable={interactiveEnable}
        isThumbnail={THUMB_MODES.has(view.mode)}
      />
    </CardComponentWrapper>
  )
}
