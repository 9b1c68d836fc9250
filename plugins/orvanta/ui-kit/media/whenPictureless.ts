import type { SyntheticEvent } from 'react'

/** For `onLoadedMetadata`: a browser plays the sound of a film whose pictures it can't decode, and reports no error. */
export function whenPictureless(tell: () => void) {
  return ({ currentTarget }: SyntheticEvent<HTMLVideoElement>): void => {
    if (currentTarget.videoWidth === 0) tell()
  }
}
