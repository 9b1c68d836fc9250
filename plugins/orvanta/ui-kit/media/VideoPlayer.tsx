/*
 * Draws the frame of a video service for the address in a record, as findVideo translates it.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { findVideo } from './findVideo.ts'
import { FRAME_RIGHTS } from './frameRights.ts'

export interface VideoRecord {
  id: string
  url: string
  description?: string
}

export interface VideoPlayerProps {
  video: VideoRecord
  wrapperCls?: string
}

/** Plays a video of YouTube or Youku. */
export const VideoPlayer = memo(function VideoPlayer({ video, wrapperCls = '' }: VideoPlayerProps) {
  // Undefined for an address that findVideo doesn't know. The div is then drawn empty, without a
  // frame or a message.
  const player = findVideo(video.url)?.player
  return (
    <div className={clsx('video-player', wrapperCls)}>
      {player && (
        <iframe id={`vjs-yt-${video.id}`} title={video.description || video.url} src={player} {...FRAME_RIGHTS} />
      )}
    </div>
  )
})
