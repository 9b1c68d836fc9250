/*
 * Shows a single capture and offers to open it, send it to the students, put it in the lesson or
 * delete it. The work of the buttons goes through `act`, which turns a rejected promise into a log
 * entry and the panel's error message. `send` and `remove` keep a progress state besides, so they
 * set it back on failure and throw the error on to `act`. The delete button only asks; the removal
 * starts when the question is answered with yes.
 */
import { useState } from 'react'
import { logService } from '#common/LogService.ts'
import { fileAddress } from '#common/shell/fileAddress.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { ToolbarFull } from '../../components/lists/ListHeader.tsx'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { Panel, type PanelSize } from '../../components/panel/Panel.tsx'
import { pictureAddress } from '../../components/ThumbnailList.tsx'
import { filmstripService } from '../../services/captures/capture.ts'
import { SessionWindow } from '../../windows/session/SessionWindow.ts'
import { PollUtils } from '../poll/PollUtils.ts'

interface CapturePreviewProps {
  panelSize: PanelSize
  entry: FilmstripEntry
  /** Whether a lesson can take a picture now. */
  canInsertInLesson: boolean
  /** Whether a class session runs. */
  canShare: boolean
  onBackClick(): void
  /** The capture is gone. */
  onDeleted(): void
}

/** One capture and what can be done with it. */
export function CapturePreview({
  panelSize,
  entry,
  canInsertInLesson,
  canShare,
  onBackClick,
  onDeleted,
}: CapturePreviewProps) {
  const { filename, path, type } = entry
  // Goes from nothing to 'asked' to 'under way'. Only a no or a failed removal sets it back.
  const [deleting, setDeleting] = useState<'asked' | 'under way'>()
  const [failed, setFailed] = useState(false)
  const [sending, setSending] = useState<'under way' | 'done'>()
  const texts = i18n.components.panels.Screenshot
  // Anything but a png goes to the video player, and of the four actions only deleting stays
  // enabled for it.
  const isPicture = type === 'png'
  // Takes a promise whose work has already begun. An error ends here, so the buttons need no
  // handling of their own.
  const act = async (work: Promise<void>) => {
    setFailed(false)
    try {
      await work
    } catch (error) {
      logService.error('renderer-process/panels/screenshot/CapturePreview', error)
      setFailed(true)
    }
  }
  const send = async () => {
    setSending('under way')
    try {
      // No groups or users are passed, so the card is meant for the whole class, unlike in the
      // send panel, where a recipient can be chosen.
      await SessionWindow.shareCard(await PollUtils.createPictureCard(pictureAddress(entry)))
      setSending('done')
    } catch (error) {
      // Without this the button would go on loading after a failure and drop each further click.
      setSending(undefined)
      throw error
    }
  }
  const remove = () => {
    // Takes the question off the panel, and the video player too.
    setDeleting('under way')
    // After a failure the state is cleared, which brings the player back. After a success it stays
    // 'under way', so the player does not return for a file that is gone.
    const removal = filmstripService.remove(filename).catch((error) => {
      setDeleting(undefined)
      throw error
    })
    // `finally` calls `onDeleted` after a failure too, and then passes the error on to `act`. The
    // screenshot panel gives its refresh here, so the list is asked for again in both cases.
    return act(removal.finally(onDeleted))
  }

  return (
    <Panel
      title={texts.previewTitle}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: onBackClick }]}
      alertMessage={failed ? texts.actionFailed : ''}
      alertType="error"
    >
      <ToolbarFull
        buttons={[
          {
            style: 'stacked',
            icon: 'p-icon-eye',
            text: texts.view,
            tooltip: texts.tooltips.openFullPreview,
            disabled: !isPicture,
            action: () => act(filmstripService.open(filename)),
          },
          {
            style: 'stacked',
            icon: sending === 'done' ? 'p-icon-check' : 'p-icon-share',
            text: sending === 'done' ? texts.sent : i18n.components.wheel.items.send,
            tooltip: texts.tooltips.sendToStudents,
            disabled: !isPicture || !canShare,
            isLoading: sending === 'under way',
            isLoadingSuccess: sending === 'done',
            // A click while a send is under way does nothing; otherwise the same card would go out
            // twice.
            action: () => sending === 'under way' || act(send()),
          },
          {
            style: 'stacked',
            icon: 'p-icon-insert-in-new-card',
            text: texts.toLesson,
            tooltip: texts.tooltips.addToLesson,
            disabled: !isPicture || !canInsertInLesson,
            action: () => act(filmstripService.insertInLesson(filename)),
          },
          {
            style: 'stacked',
            icon: 'p-icon-trash-o',
            text: i18n.components.confirm.delete,
            tooltip: texts.tooltips.deleteImage,
            action: () => setDeleting('asked'),
          },
        ]}
      />
      {isPicture ? (
        <img className="capture-preview" src={pictureAddress(entry)} alt={filename} />
      ) : (
        // Windows removes no film that a player holds.
        deleting !== 'under way' && (
          // biome-ignore lint/a11y/useMediaCaption: the teacher's own recording has none
          <video className="capture-preview" controls controlsList="nofullscreen" preload="metadata">
            <source src={fileAddress(path)} type="video/webm" />
          </video>
        )
      )}
      <p className="capture-name">{filename}</p>
      {deleting === 'asked' && (
        <ConfirmationPanel
          type="delete"
          title={texts.deleteConfirmation.title}
          message={texts.deleteConfirmation.message}
          buttonYesText={i18n.components.confirm.delete}
          onYes={remove}
          onNo={() => setDeleting(undefined)}
          onOverlayClick={() => setDeleting(undefined)}
        />
      )}
    </Panel>
  )
}
