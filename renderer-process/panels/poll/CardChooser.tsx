/*
 * Draws the pieces with which a teacher picks what goes with a poll: a preview of the current
 * choice, a dialog of sources and a picker of saved pictures. None of them keeps the choice. They
 * report through callbacks, and the caller passes the new choice back into the preview. The dialog
 * makes captures itself, but leaves opening the filmstrip to the caller.
 */
import { useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { ListItem } from '../../components/lists/ListItem.tsx'
import { Alert } from '../../components/overlays/Alert.tsx'
import { ShellModal } from '../../components/overlays/ShellModal.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { pictureAddress, ThumbnailList } from '../../components/ThumbnailList.tsx'
import { host } from '../../host.ts'
import { snapshotServices } from '../../services/captures/snapshotServices.ts'
import { GivenUp } from '../../windows/askInWindow.ts'
import { useFilmstrip } from '../screenshot/useFilmstrip.ts'
import { CARD_TYPE, type CardChoice } from './pollCard.ts'

/**
 * Applied after the filter for PNGs, so other captures don't use up any of the twelve places.
 */
const MOST_PICTURES = 12

interface CardChooserProps {
  choice: CardChoice
  onRemove(): void
  onAttach(): void
}

/** What the students will see with the question. */
export function CardChooser({ choice: { type, thumb }, onRemove, onAttach }: CardChooserProps) {
  const texts = i18n.components.panels.Poll
  // A lesson card is chosen without a thumb, so a missing thumb doesn't mean a blank choice. The
  // type decides between the two icons and whether there is something to remove.
  const isBlank = type === CARD_TYPE.BLANK
  return (
    <div className="poll-card">
      <div className="poll-card__preview" style={thumb ? { backgroundImage: cssUrl(thumb) } : undefined}>
        {!thumb && (
          <>
            <span className={isBlank ? 'p-icon-no-image-icon' : 'p-icon-list-alt'} aria-hidden="true" />
            {isBlank ? texts.noImage : texts.lessonCard}
          </>
        )}
        {!isBlank && (
          <ShellButton wrapperCls="mod-icon" icon="p-icon-times" tooltip={texts.removeImage} action={onRemove} />
        )}
      </div>
      <ShellButton style="full" text={isBlank ? texts.selectImageBtn : texts.updateImageBtn} action={onAttach} />
    </div>
  )
}

interface AttachDialogProps {
  hasLessonCard: boolean
  onChoose(choice: CardChoice): void
  onFilmstrip(): void
  onCancel(): void
}

export function AttachDialog({ hasLessonCard, onChoose, onFilmstrip, onCancel }: AttachDialogProps) {
  const { attachOptions, cardType } = i18n.components.panels.Poll
  // Lives as long as the dialog is mounted, so a dialog that is opened again starts without the
  // alert.
  const [hasFailed, setHasFailed] = useState(false)
  // Doesn't reject when a capture fails: the error ends here, and the dialog stays open so that
  // another source can be tried. An earlier alert goes away as soon as the next attempt begins.
  const capture = async (source: keyof typeof snapshotServices) => {
    setHasFailed(false)
    try {
      const thumb = await snapshotServices[source].capture()
      // An area is kept when it is cut out, and the screen is captured again at the start.
      if (source === 'window') host.send('capture-store', thumb)
      // Keeping the type SCREEN is what tells a screen from a finished picture later on. Windows
      // and areas become IMAGE, the type that pictures from the filmstrip get as well.
      onChoose({ type: source === 'screen' ? CARD_TYPE.SCREEN : CARD_TYPE.IMAGE, thumb })
    } catch (error) {
      // Giving up is the teacher's own decision, so it is neither logged nor shown as a failure.
      if (error instanceof GivenUp) return
      logService.error('PollPanel -> capture', error)
      setHasFailed(true)
    }
  }
  // Just the lesson card's row passes `disabled`; the other sources can be picked whatever card is
  // open.
  const row = (title: string, icon: string, action: () => unknown, disabled = false) => (
    <ListItem
      title={title}
      iconConfig={{ type: 'basic', iconCls: icon }}
      disabled={disabled}
      onListItemClick={action}
    />
  )
  return (
    <ShellModal hasOverlay headerText={attachOptions} onCancel={onCancel}>
      {hasFailed && <Alert type="error" message={i18n.components.panels.Screenshot.pictureFailed} />}
      {row(cardType.screen, 'p-icon-capture-screen', () => capture('screen'))}
      {row(cardType.window, 'p-icon-capture-window', () => capture('window'))}
      {row(cardType.selectArea, 'p-icon-capture-area', () => capture('area'))}
      {row(cardType.lessonCard, 'p-icon-list-alt', () => onChoose({ type: CARD_TYPE.LESSON }), !hasLessonCard)}
      {row(cardType.fromFilmstrip, 'p-icon-film', onFilmstrip)}
    </ShellModal>
  )
}

/** The newest of the saved pictures. */
export function FilmstripPicker({ onChoose, onBack }: { onChoose(address: string): void; onBack(): void }) {
  const { Poll, Screenshot } = i18n.components.panels
  // The list reports an index into this filtered array, so the click must look it up here too. If
  // the filmstrip holds another type first and then two PNGs, index 0 means the first PNG, which
  // is entry 1 of the whole filmstrip.
  const pictures = useFilmstrip()[0].filter(({ type }) => type === 'png')
  return (
    <Panel title={Poll.cardType.fromFilmstrip} panelSize="large" buttons={[{ icon: 'angle-left', action: onBack }]}>
      <PanelSection title={Poll.selectImage} fullHeight>
        <ThumbnailList
          filmstrip={pictures}
          max={MOST_PICTURES}
          emptyStateProps={{ icon: 'p-icon-film', headingText: Screenshot.recentCapturesEmpty.title }}
          onClick={(index) => onChoose(pictureAddress(pictures[index]!))}
        />
      </PanelSection>
    </Panel>
  )
}
