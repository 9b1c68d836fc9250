import { type ReactNode, useState } from 'react'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { CardComponentWrapper } from '../card/CardComponentWrapper.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { mediaAddress } from './addresses.ts'
import { growthOf } from './growthOf.ts'
import { MediaPlaceholder, MissingContent } from './MediaPlaceholder.tsx'

const PLAYER = { size: 54, least: 36, share: 1 }

export function AudioComponentView(view: ViewProps) {
  const { styles, blob, resource } = view.model
  const { url, resourceId, serverDomain } = blob
  const [failed, setFailed] = useState<string>()
  const isOfOtherServer = !resource && resourceId && url?.startsWith('/')
  const address = mediaAddress(isOfOtherServer ? resourceUrl(resourceId, serverDomain) : url, view.urlPrefix)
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
      // biome-ignore lint/a11y/useMediaCaption: a teacher's file comes without captions
      <audio
        className="ov-live-content"
        style={{ zoom: growthOf(view, PLAYER) }}
        controls
        preload="metadata"
        src={address}
        onError={() => setFailed(address)}
      />
    )
  }

  return (
    <CardComponentWrapper view={view} style={style}>
      <div className="card-container audio-icon">{renderContent()}</div>
    </CardComponentWrapper>
  )
}

function resourceUrl(resourceId: string, serverDomain?: string): string {
  return serverDomain
    ? `${serverDomain}/resource/downloadResourceFile?resourceId=${resourceId}`
    : downloadPath(resourceId)
}

AudioComponentView.resourceUrl = resourceUrl
