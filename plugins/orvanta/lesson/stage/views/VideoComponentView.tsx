/*
 * Picks one of four things for a video on a card: a still picture while the card isn't
 * interactive, the player of a web service, the player for files, or a note that the content is
 * missing. The addresses of film and picture are worked out first, as the choice rests on them. A
 * file that fails sets the state, and the next drawing shows the note.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { MediaPlaceholder, MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { FilePlayer } from '#ui-kit/media/FilePlayer.tsx'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import { VideoPlayer } from '#ui-kit/media/VideoPlayer.tsx'
import { CardComponentWrapper, cardSizeIfUnsized } from '../card/CardComponentWrapper.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { mediaAddress, playedAddress } from './addresses.ts'
import { growthOf } from './growthOf.ts'
import { playByTap } from './playByTap.ts'
import { StillPicture } from './StillPicture.tsx'

/** The bar with the player's buttons. */
const CONTROLS = { size: 54, least: 36, share: 0.5 }

/** A video file of the teacher's, or a video of a web service. */
export function VideoComponentView(view: ViewProps) {
  const { id, blob } = view.model
  const { url = '', title } = blob
  const [failed, setFailed] = useState<string>()
  const video = useMemo(() => ({ id, url, description: title }), [id, url, title])
  const address = playedAddress(url, view.urlPrefix)
  // A file without a picture of its own names itself. Then the player shows its first frame.
  const poster = (blob.thumbnail !== url && mediaAddress(blob.thumbnail, view.urlPrefix)) || undefined

  function renderContent(): ReactNode {
    if (!view.interactiveEnable) {
      return (
        <StillPicture address={poster}>
          <MediaPlaceholder icon="p-icon-film" label={title} />
        </StillPicture>
      )
    }
    if (findVideo(url)) return <VideoPlayer video={video} wrapperCls="ov-live-content" />
    // The failure is kept as an address, so another url is tried afresh without a reset.
    if (!address || failed === address) return <MissingContent />
    // At a scale of 0.25, a film 200 high gets controls of min(36 / 0.25, 200 * 0.5) = 100 card
    // pixels, a zoom of 100 / 54.
    return (
      <FilePlayer
        kind="video"
        id={id}
        className="ov-live-content"
        style={{ zoom: growthOf(view, CONTROLS) }}
        playsInline
        src={address}
        poster={poster}
        {...playByTap}
        onFail={() => setFailed(address)}
      />
    )
  }

  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)}>
      {renderContent()}
    </CardComponentWrapper>
  )
}
