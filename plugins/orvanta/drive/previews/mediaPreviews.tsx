/*
 * Draws pictures, sounds and videos in a common frame, and a message in their place when loading
 * fails. The address comes from the helpers for each medium; the element that loads it reports a
 * failure, and the component then remembers the address that failed. The next rendering compares
 * it with the current address and shows the message if they are equal. Sounds and videos also hand
 * that address to the message as a file to download.
 */
import './previews.css'
import { type ReactNode, useState } from 'react'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { FilePlayer } from '#ui-kit/media/FilePlayer.tsx'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import { VideoPlayer } from '#ui-kit/media/VideoPlayer.tsx'
import { audioAddress, imageAddress, posterAddress, videoAddress } from './mediaAddresses.ts'
import type { PreviewItem, PreviewProps } from './PreviewItem.ts'
import { PreviewMessage } from './PreviewMessage.tsx'
import { viewOf } from './viewOf.tsx'

/** The frame that the previews of the drive and of the marketplace share. */
export function ResourcePreview({ kind, children }: { kind: string; children?: ReactNode }) {
  // `kind` may hold several class names, as "audio video" does for sounds.
  return (
    <div className={`resource-preview ${kind}`}>
      <div className="resource-preview-inner">
        <div className="resource-preview-content">{children}</div>
      </div>
    </div>
  )
}

/** A preview that shows the picture at this address. */
export const pictureView = (addressOf: (item: PreviewItem) => string | undefined) =>
  viewOf(({ itemData }: PreviewProps) => <Picture address={addressOf(itemData)} name={itemData.name} />)

function Picture({ address, name = '' }: { address?: string; name?: string }) {
  // The application's own pictures lie beside the page.
  const src = address?.startsWith('/fundara') ? Environment.getMappedURL(address) : address
  // The failed address is kept rather than a flag, so another picture gets its own try: after "A"
  // fails, "B" is shown, and going back to "A" shows the message again.
  const [brokenAt, setBrokenAt] = useState<string>()
  // Without the test of `src`, a missing address would equal the initial undefined and count as
  // broken before anything was loaded.
  if (src && brokenAt === src)
    return <PreviewMessage icon="p-icon-no-image-icon" text={lang.drive.details.preview.pictureFailed} />
  return (
    <ResourcePreview kind="image">
      <img src={src} alt={name} onError={() => setBrokenAt(src)} />
    </ResourcePreview>
  )
}

export const DriveImagePreview = pictureView(imageAddress)

/**
 * The default context matters: without one, a stored sound is looked for at the marketplace's
 * address.
 */
export function DriveAudioPreview({ itemData, context = 'marketplace' }: PreviewProps) {
  // A cover takes the place of the icon. It is shown even where the sound can't be played, and
  // then stands without a player.
  const { objectType, thumbnailResourceUrl: cover, name } = itemData
  // The presentation add-in can't play these.
  const plays = objectType !== 'MP3' || !orVantaAppQuery.isPptPlugin()
  const address = audioAddress(itemData, context)
  const [brokenAt, setBrokenAt] = useState<string>()
  // Both are undefined at first, so the address is tested too, or an item without one would show
  // as broken.
  if (address && brokenAt === address) return <BrokenSound address={address} />
  return (
    <ResourcePreview kind="audio video">
      <div className="preview-video-block audio video">
        {cover ? <img src={cover} alt="" /> : plays && <span className="p-icon-volume-up" aria-hidden />}
        {plays && (
          <FilePlayer kind="audio" src={address} aria-label={name} preload="auto" onFail={() => setBrokenAt(address)} />
        )}
      </div>
    </ResourcePreview>
  )
}

/** Browsers differ in the sounds that they play: Safari knows no Ogg. */
function BrokenSound({ address }: { address: string }) {
  return <PreviewMessage icon="p-icon-volume-up" text={lang.card.stage.missing} fileUrl={address} />
}

interface VideoPreviewProps {
  address: string
  name?: string
  poster?: string
  /** The file has no pictures. */
  isSound?: boolean
}

/** A video of a service in that service's player, any other from its own address. */
export function VideoPreview({ address, name, poster, isSound }: VideoPreviewProps) {
  // Set by the file player alone; the player for a service's video is given no failure handler
  // here.
  const [brokenAt, setBrokenAt] = useState<string>()
  // Sound goes first, since the test below would match it as well and call it a failed video.
  if (brokenAt === address && isSound) return <BrokenSound address={address} />
  if (brokenAt === address)
    return <PreviewMessage icon="p-icon-film" text={lang.drive.details.preview.videoFailed} fileUrl={address} />
  // `isSound` and `poster` count only where no service is recognised. With a poster nothing is
  // loaded ahead; without one the metadata is.
  return (
    <ResourcePreview kind="video">
      <div className="preview-video-block video">
        {findVideo(address) ? (
          <VideoPlayer video={{ id: 'preview', url: address, description: name }} />
        ) : (
          <FilePlayer
            kind={isSound ? 'audio' : 'video'}
            src={address || undefined}
            poster={poster}
            aria-label={name}
            preload={poster ? 'none' : 'metadata'}
            onFail={() => setBrokenAt(address)}
          />
        )}
      </div>
    </ResourcePreview>
  )
}

/**
 * The address is worked out anew from the item at each rendering, which lets the failure test
 * notice a change.
 */
export const DriveVideoPreview = viewOf(({ itemData }: PreviewProps) => (
  <VideoPreview address={videoAddress(itemData)} name={itemData.name} poster={posterAddress(itemData)} />
))

/**
 * Nothing is played: the message offers the file for download, at the address a video would have.
 */
export const DriveFlashPreview = viewOf(({ itemData }: PreviewProps) => (
  <PreviewMessage
    icon="object-label flash p-icon-play-circle"
    text={lang.drive.details.preview.flash}
    fileUrl={videoAddress(itemData)}
  />
))
