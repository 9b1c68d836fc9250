/*
 * Offers a sample of each media component under its name, as a function that draws it. Samples
 * that need state or an effect are components with hooks of their own, and those that take log
 * report their callbacks through it.
 */
import { useEffect, useState } from 'react'
import { Button } from '../elements/buttons/Button.tsx'
import type { Gallery } from '../gallery/gallery.ts'
import { IFrameContainer } from './IFrameContainer.tsx'
import { PrintFrame } from './PrintFrame.tsx'
import { SanitizedHtml } from './SanitizedHtml.tsx'
import { VideoLightbox } from './VideoLightbox.ts'
import { VideoModal } from './VideoModal.tsx'
import { VideoPlayer } from './VideoPlayer.tsx'

/**
 * No host that findVideo knows, so VideoPlayer and VideoModal show an empty player here.
 */
const VIDEO = { id: 'none', url: 'https://video.example/angles', description: 'Angles in a triangle' }
/**
 * Carries an event handler and a script besides its formatting, so both samples of SanitizedHtml
 * get more than plain markup to deal with.
 */
const TEXT =
  '<p>Two <b>angles</b> are known <img src="x" onerror="alert(1)" alt=""></p><p>Which is the third?</p><script>alert(1)</script>'

const gallery: Gallery = {
  VideoPlayer: () => (
    <>
      <VideoPlayer video={VIDEO} />
      <p className="ov-muted">A video of an unknown service shows nothing.</p>
    </>
  ),
  VideoModal: function VideoModalSample({ log }) {
    const [isOpen, setOpen] = useState(false)
    // log gives back a function, which is called at once here. The modal closes only because the
    // sample then sets its own state.
    const handleExit = () => {
      log('onExit')()
      setOpen(false)
    }
    return (
      <>
        <Button text="Watch" action={() => setOpen(true)} />
        <VideoModal video={VIDEO} active={isOpen} onExit={handleExit} />
      </>
    )
  },
  VideoLightbox: function VideoLightboxSample() {
    // An effect runs once the link is on the page, where refresh looks for it.
    useEffect(() => VideoLightbox.refresh(), [])
    return (
      <a className="video" data-rel="lightbox" href="data:video/webm,">
        Watch the introduction
      </a>
    )
  },
  IFrameContainer: () => (
    <IFrameContainer
      title="Notes"
      frameStyles={{ height: 80 }}
      head={{ styles: ['body { font: 20px serif; color: teal }'] }}
    >
      In a document of its own
    </IFrameContainer>
  ),
  PrintFrame: function PrintFrameSample({ log }) {
    // PrintFrame is mounted only while this is true, so each press of the button makes a new one.
    const [isPrinting, setPrinting] = useState(false)
    return (
      <>
        <Button text="Print" action={() => setPrinting(true)} />
        {isPrinting && (
          <PrintFrame
            printerUrl="about:blank"
            onEntityDidPrint={() => {
              log('onEntityDidPrint')()
              setPrinting(false)
            }}
          />
        )}
      </>
    )
  },
  SanitizedHtml: ({ log }) => (
    <>
      <SanitizedHtml text={TEXT} isBlock onClick={log('onClick')} />
      <SanitizedHtml text={TEXT} textFriendly />
    </>
  ),
}

export default gallery
