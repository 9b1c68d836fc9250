/*
 * Lets the teacher choose a kind of capture and a source, starts the work and lists what is saved.
 * A click on a source goes to `handleSourceDidSelect`: pictures and sound recordings start at
 * once, while a video first raises the question about its sound. The work passes through `run`,
 * which marks the source as busy and clears what was shown of earlier work. A picture gets its
 * mark when 'capture-stored' arrives, not when it is taken, and `taken` remembers its source until
 * then. The filmstrip and the preview slide over the panel and draw on the same list.
 */
import { useEffect, useRef, useState } from 'react'
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { i18n } from '#common/shell/i18n.ts'
import {
  CaptureSelection,
  type CaptureSourceName,
  type CaptureType,
  type PictureSource,
} from '../../components/CaptureSelection.tsx'
import { Dropdown } from '../../components/lists/Dropdown.tsx'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { ThumbnailList } from '../../components/ThumbnailList.tsx'
import { Transition } from '../../components/Transition.tsx'
import { host } from '../../host.ts'
import type { ScreenshotPanelProps } from '../panelProps.ts'
import { CapturePreview } from './CapturePreview.tsx'
import { capturePicture, startRecording } from './captureActions.ts'
import { FilmstripView } from './FilmstripView.tsx'
import { useFilmstrip } from './useFilmstrip.ts'
import { useMicrophoneIsMissing } from './useMicrophoneIsMissing.ts'

/**
 * The dropdown uses positions in this list as its values, so '1' turns back into 'video'. The
 * texts of its options must stand in the same order: image, video, audio.
 */
const captureTypes: CaptureType[] = ['image', 'video', 'audio']

/** Takes pictures and recordings of the desktop, and shows those that are there. */
export function ScreenshotPanel(props: ScreenshotPanelProps) {
  const { recording = false, activeCard, sessionState, isOnline, onSignIn } = props
  const texts = i18n.components.panels.Screenshot
  const { panelSize } = ScreenshotPanel
  const [captureType, setCaptureType] = useState<CaptureType>('image')
  /** The source of a video for which the teacher is asked about the sound. */
  const [sourceType, setSourceType] = useState<PictureSource | ''>('')
  // The source whose work is under way. It shows that source as started and makes the panel ignore
  // clicks on a source until the work ends.
  const [running, setRunning] = useState<CaptureSourceName | ''>('')
  const [sent, setSent] = useState<PictureSource | ''>('')
  /** Where the picture comes from that is being taken or written. */
  const taken = useRef<PictureSource | ''>('')
  const [failure, setFailure] = useState('')
  // The file name of the capture in the preview. The entry itself is looked up in the list at each
  // render.
  const [thumb, setThumb] = useState('')
  const [filmstripView, setFilmstripView] = useState(false)
  const [filmstrip, refresh] = useFilmstrip()
  const disableMicrophone = useMicrophoneIsMissing()
  const audioError = disableMicrophone ? texts.noMicrophone : ''
  // Registered once per mount. That is enough because `markAsKept` uses only a ref and a state
  // setter, which stay the same from render to render; a state variable read here would keep its
  // first value.
  useEffect(() => {
    // Main tells of the others itself: where nothing can be written, no mark may say that it was.
    const markAsKept = () => {
      // The source is read before the ref is cleared; the other way round there would be nothing
      // to mark. Clearing it keeps a later message from marking the same source again.
      setSent(taken.current)
      taken.current = ''
    }
    host.on('capture-stored', markAsKept)
    return () => host.off('capture-stored', markAsKept)
  }, [])

  // Clears the old mark and message first, so that the panel tells of the latest work only.
  // `finally` frees the sources after success and failure alike, and the error goes on to the
  // caller, who chooses the text. The comma after `Result` keeps the type parameter from being
  // read as a JSX tag.
  const run = async <Result,>(source: CaptureSourceName, work: () => Promise<Result>): Promise<Result> => {
    setRunning(source)
    setSent('')
    setFailure('')
    try {
      return await work()
    } finally {
      setRunning('')
    }
  }
  const record = (source: 'screen' | 'window' | 'audio', withAudio: boolean) => {
    // Closes the question about the sound before the recording is prepared.
    setSourceType('')
    run(source, () => startRecording(source, withAudio)).catch((error) => setFailure(describeFailure(error)))
  }
  const handleSourceDidSelect = async (source: CaptureSourceName) => {
    // One capture at a time: a second one would overwrite `taken` and `running` while the first
    // still needs them.
    if (running || source === 'lesson-card') return
    if (source === 'audio') record('audio', true)
    else if (captureType === 'video') setSourceType(source)
    else {
      // Set before the work starts, because an area is kept as soon as it is cut out, so
      // 'capture-stored' may arrive while `capturePicture` is still waiting.
      taken.current = source
      const isTaken = await run(source, () => capturePicture(source)).catch(() => setFailure(texts.pictureFailed))
      // `isTaken` is false when the teacher gave up and undefined after a failure, as the catch
      // returns nothing. No picture is to be expected then, so the ref is cleared. After a success
      // it stays set until the message comes.
      if (!isTaken) taken.current = ''
    }
  }

  // When a deleted capture drops out of the refreshed list, nothing is found here and the preview
  // closes without further steps.
  const entry = filmstrip.find(({ filename }) => filename === thumb)
  // The preview stands after the filmstrip, so a capture chosen there opens on top and going back
  // leads to the filmstrip again. Its key is the file name: another capture gets a fresh preview,
  // without the sent mark or the delete question of the one before.
  return (
    <div className="panel-stack">
      <Panel title={texts.title} panelSize={panelSize} alertMessage={failure} alertType="error" alertDismissible>
        <PanelSection title={texts.sectionTitles.captureOptions}>
          <Dropdown
            label={texts.sectionTitles.captureOptions}
            options={[texts.imageBtn, texts.videoBtn, texts.audioLabel].map((text, id) => ({ value: `${id}`, text }))}
            selectedItem={{ value: `${captureTypes.indexOf(captureType)}` }}
            onSelectChange={(id) => setCaptureType(captureTypes[Number(id)] ?? 'image')}
          />
        </PanelSection>
        <PanelSection title={captureType === 'audio' ? '' : texts.sectionTitles.captureChoose}>
          {recording ? (
            <p className="capture-running">
              <span className={captureType === 'audio' ? 'p-icon-microphone' : 'p-icon-video-camera'} aria-hidden />
              {texts.isRecordingMsg}
            </p>
          ) : (
            <CaptureSelection
              captureType={captureType}
              sourceType={sourceType}
              {...(running && { [`${running}Start`]: true })}
              {...(sent && { [`${sent}Sent`]: true })}
              error={audioError}
              disableMicrophone={disableMicrophone || running === 'audio'}
              onClick={handleSourceDidSelect}
            />
          )}
        </PanelSection>
        <PanelSection title={texts.sectionTitles.captureRecent} fullHeight>
          <ThumbnailList
            filmstrip={filmstrip}
            max={6}
            emptyStateProps={{
              icon: 'p-icon-film',
              headingText: texts.recentCapturesEmpty.title,
              linkText: onSignIn && i18n.components.panels.MenuList.menu.logIn,
              linkAction: onSignIn,
              smallIcon: true,
              animation: 'zoomIn',
            }}
            onClick={(index) => setThumb(filmstrip[index]?.filename ?? '')}
          />
        </PanelSection>
        <ShellButton
          text={texts.filmstripBtn}
          icon="p-icon-film"
          disabled={filmstrip.length === 0}
          action={() => setFilmstripView(true)}
        />
      </Panel>
      {captureType === 'video' && sourceType && sourceType !== 'area' && (
        <ConfirmationPanel
          title={texts.audioSettings}
          message={texts.audioConfirmation}
          error={audioError}
          buttonYesText={texts.withAudio}
          disableYes={disableMicrophone}
          buttonCancelText={texts.withNoAudio}
          onYes={() => record(sourceType, true)}
          onNo={() => record(sourceType, false)}
          onOverlayClick={() => setSourceType('')}
        />
      )}
      <Transition name="slide" covers>
        {filmstripView && (
          <FilmstripView
            panelSize={panelSize}
            filmstrip={filmstrip}
            onBackClick={() => setFilmstripView(false)}
            onSelect={setThumb}
          />
        )}
      </Transition>
      <Transition name="slide" covers>
        {entry && (
          <CapturePreview
            key={thumb}
            panelSize={panelSize}
            entry={entry}
            canInsertInLesson={Boolean(activeCard)}
            canShare={Boolean(sessionState?.sessionToken) && isOnline !== false}
            onBackClick={() => setThumb('')}
            onDeleted={refresh}
          />
        )}
      </Transition>
    </div>
  )
}
// The registry states this size too, since it needs it before this code is loaded; keep the two
// alike.
ScreenshotPanel.panelSize = 'large' as const

/** Why a recording can't begin. */
function describeFailure(error: unknown): string {
  const { recordingFailed, windowIsBehind } = i18n.components.panels.Screenshot
  // Checked first, since a full disk has a message of its own that tells more than the general
  // one.
  if (isDiskFull(error)) return i18n.notifications.recordingNotSaved.message
  // `Object` turns null or undefined into an empty object, so that reading the code can't throw on
  // an odd rejection. Such an error gets the general message.
  return Object(error).errorCode === 'OTHER_WINDOW' ? windowIsBehind : recordingFailed
}
