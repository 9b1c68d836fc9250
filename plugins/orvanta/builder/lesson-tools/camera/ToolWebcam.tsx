/*
 * Shows the camera's live picture and takes a still from it. Mounting starts the shared `Webcam`,
 * its stream goes to the video element, and the first loaded frame moves the phase from pending to
 * running, which brings the capture button. A failed start ends in one of two messages instead. On
 * mobile devices the phase stays unused and the camera is not started, which leaves only the
 * children.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { shrinkPicture } from '#ui-kit/legacy/camera/photos.ts'
import { Webcam } from './Webcam.ts'

export interface ToolWebcamProps {
  /** With the picture as a data address. */
  onCapture: (picture: string) => unknown
  onWebcamDidLoad?: () => unknown
  onWebcamDidError?: () => unknown
  children?: ReactNode
}

/** What the camera sees, and the button that takes its picture. Phones offer their camera in the file picker instead. */
export function ToolWebcam(props: ToolWebcamProps) {
  const { pleaseAllow, noCamera, cameraRefused, takePicture } = lang.core.captureImage
  const video = useRef<HTMLVideoElement>(null)
  const [phase, setPhase] = useState<'pending' | 'running' | 'unavailable' | 'refused' | 'unused'>(
    BrowserInfo.isMobile ? 'unused' : 'pending',
  )

  // An effect event, so the effect below can run once and still call the `onWebcamDidError` of the
  // latest render.
  const handleError = useEffectEvent((error: unknown) => {
    setPhase((error as Partial<Error> | undefined)?.name === 'NotAllowedError' ? 'refused' : 'unavailable')
    props.onWebcamDidError?.()
  })

  useEffect(() => {
    if (BrowserInfo.isMobile) return
    // The stream is undefined if the camera was reset while permission was pending. The video may
    // be gone by then too, so both are checked.
    Webcam.start().then(
      (stream) => stream && video.current && Object.assign(video.current, { srcObject: stream }),
      (error) => handleError(error),
    )
    // Also covers leaving before permission is given: `reset` stops the stream as soon as it
    // arrives.
    return Webcam.reset
  }, [])

  function handleLoad(): void {
    setPhase('running')
    props.onWebcamDidLoad?.()
  }

  // The still must be taken before `reset` stops the stream. The button exists only in the running
  // phase, in which the video is rendered, so `video.current` is set.
  function capture(): void {
    const picture = shrinkPicture(video.current!)
    Webcam.reset()
    props.onCapture(picture)
  }

  return (
    <div className="ov-lesson-tools-webcam">
      {phase === 'pending' && <p role="status">{pleaseAllow}</p>}
      {phase === 'unavailable' && <p role="status">{noCamera}</p>}
      {phase === 'refused' && <p role="status">{cameraRefused}</p>}
      {(phase === 'pending' || phase === 'running') && (
        <video ref={video} className="ov-tools-webcam-wrapper" autoPlay muted playsInline onLoadedData={handleLoad} />
      )}
      <div className="ov-lesson-tools-mode-select">
        {phase === 'running' && <Button buttonType={1} icon="p-icon-camera" text={takePicture} action={capture} />}
        {props.children}
      </div>
    </div>
  )
}
