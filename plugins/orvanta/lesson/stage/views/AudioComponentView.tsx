import { type CSSProperties, type ReactNode, useState } from 'react'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { MediaPlaceholder, MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { FilePlayer } from '#ui-kit/media/FilePlayer.tsx'
import { CardComponentWrapper } from '../card/CardComponentWrapper.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { playedAddress } from './addresses.ts'
import { growthOf } from './growthOf.ts'

/** Its buttons need a finger's room, also where the sound's own box is lower. */
const PLAYER = { size: 54, least: 36, share: Number.POSITIVE_INFINITY }

export function AudioComponentView(view: ViewProps) {
  const { styles, blob, resource } = view.model
  const { url, resourceId, serverDomain } = blob
  const [failed, setFailed] = useState<string>()
  const isOfOtherServer = !resource && resourceId && url?.startsWith('/')
  const address = playedAddress(isOfOtherServer ? resourceUrl(resourceId, serverDomain) : url, view.urlPrefix)
  const style = {
    width: toPixels(styles.width) ?? 800,
    height: toPixels(styles.height) ?? 600,
    borderWidth: toPixels(styles.borderWidth ?? styles.strokeWidth) ?? 1,
    borderColor: styles.borderColor || styles.stroke || '#d0d0d0',
    borderStyle: 'solid',
  }

  function renderContent(): ReactNode {
    if (failed === address) return <MissingContent />
    if (!view.interactiveEnable) return <MediaPlaceholder icon="p-icon-volume-up" />
    return (
      <FilePlayer
        kind="audio"
        id={view.model.id}
        className="ov-live-content"
        style={growPlayer(view)}
        src={address}
        onFail={() => setFailed(address)}
      />
    )
  }

  return (
    <CardComponentWrapper view={view} style={style}>
      <div className="card-container audio-icon">{renderContent()}</div>
    </CardComponentWrapper>
  )
}

/**
 * The player grows out of its box to both sides, but not out of the card. It is scaled, as a browser miscounts the room for the
 * buttons of one with a `zoom`, and leaves out the one that plays.
 */
export function growPlayer(view: ViewProps): CSSProperties {
  const { styles } = view.model
  const scale = growthOf(view, PLAYER)
  const [top = 0, height] = [styles.top, styles.height].map(toPixels)
  if (scale === 1) return {}
  const width = `${100 / scale}%`
  if (!height) return { scale, width }
  const half = (PLAYER.size * scale) / 2
  const middle = Math.max(half, Math.min(top + height / 2, view.height - half))
  return { scale, width, height: PLAYER.size, minWidth: PLAYER.size, top: `${(100 * (middle - top)) / height}%` }
}

function resourceUrl(resourceId: string, serverDomain?: string): string {
  return serverDomain
    ? `${serverDomain}/resource/downloadResourceFile?resourceId=${resourceId}`
    : downloadPath(resourceId)
}

AudioComponentView.resourceUrl = resourceUrl
