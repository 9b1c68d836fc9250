import type { SyntheticEvent } from 'react'

/**
 * For `onLoadedMetadata`: a browser plays the sound of a film whose pictures it can't decode, and reports no error. A sound
 * alone looks the same to it. Only their files differ: such films come from phones, as MP4 or MOV.
 */
export function whenPictureless(tell: () => void) {
  return async ({ currentTarget }: SyntheticEvent<HTMLVideoElement>): Promise<void> => {
    const { videoWidth, currentSrc } = currentTarget
    if (videoWidth > 0) return
    // A file that may not be asked plays what it can.
    const answer = await fetch(currentSrc, { method: 'HEAD' }).catch(() => undefined)
    if (/^video\/(mp4|quicktime)/.test(answer?.headers.get('Content-Type') ?? '')) tell()
  }
}
