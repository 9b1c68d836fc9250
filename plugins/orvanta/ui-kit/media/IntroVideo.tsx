import { useEffect, useEffectEvent, useState } from 'react'
import { HelpService } from '#foundation/services/HelpService.ts'
import { VideoMarkService } from '#foundation/services/VideoMarkService.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { VideoModal } from './VideoModal.tsx'
import type { VideoRecord } from './VideoPlayer.tsx'

export interface IntroVideoProps {
  /** Names the builder's help video, and the mark that the user has seen it. */
  videoKey?: string
  /** Asked once, when the page opens: whether the video isn't wanted there. */
  forceHideFunction?: () => boolean
  /** Takes the video away without counting it as seen. */
  isStopped?: boolean
}

const SEEN = 'seen'

/** Shows how a builder works, until the user has closed it once. */
export function IntroVideo({ videoKey, forceHideFunction, isStopped }: IntroVideoProps) {
  const [video, setVideo] = useState<VideoRecord>()
  const isHidden = useEffectEvent(() => forceHideFunction?.())

  useEffect(() => {
    if (!videoKey || isHidden()) return
    findUnseenVideo(videoKey).then(setVideo, (error) => ErrorLog.error('IntroVideo -> findUnseenVideo', error))
  }, [videoKey])

  if (!videoKey || isStopped) return null
  const handleExit = () => {
    setVideo(undefined)
    VideoMarkService.setVideoMarkStatus(videoKey, SEEN).catch((error) => ErrorLog.error('IntroVideo -> exit', error))
  }
  return <VideoModal video={video} active onExit={handleExit} />
}

async function findUnseenVideo(videoKey: string): Promise<VideoRecord | undefined> {
  const { data, status } = await VideoMarkService.getVideoMarkStatus(videoKey)
  if (data === SEEN || status === SEEN) return undefined
  const [help] = await HelpService.getInitialBuilderVideo(videoKey)
  return help?.url ? { id: help.id ?? videoKey, url: help.url, description: help.text } : undefined
}
