/*
 * Gallery samples of the two camera views, each showing the latest picture below its control. The
 * webcam sample keeps one view for all its clicks, while the mobile sample makes a view when it is
 * mounted and destroys it when it is unmounted.
 */
import { useEffect, useRef, useState } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { MobileCameraView } from './MobileCameraView.tsx'
import { WebcamSnapshotView } from './WebcamSnapshotView.tsx'

let webcam: WebcamSnapshotView | undefined

const gallery: Gallery = {
  WebcamSnapshotView: function WebcamSnapshotViewSample({ log }) {
    const [picture, setPicture] = useState('')
    const takePicture = async () => {
      webcam ??= new WebcamSnapshotView()
      // On later clicks this gives back the promise of the first rendering, so nothing is drawn
      // twice.
      await webcam.render()
      // The second handler takes the rejection that cancelling causes; the earlier picture stays.
      await webcam.takePicture().then(setPicture, log('cancelled'))
    }
    return (
      <>
        <Button text="Open the camera" action={takePicture} />
        {picture && <img src={picture} alt="Taken" />}
      </>
    )
  },
  MobileCameraView: function MobileCameraViewSample() {
    const place = useRef<HTMLDivElement>(null)
    const [picture, setPicture] = useState('')
    useEffect(() => {
      const view = new MobileCameraView()
      view.takePicture(setPicture)
      void view.render(place.current)
      return () => view.destroy()
    }, [])
    return (
      <>
        <div ref={place} />
        {picture && <img src={picture} alt="Taken" />}
      </>
    )
  },
}

export default gallery
