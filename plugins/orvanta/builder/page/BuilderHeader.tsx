/*
 * Draws the header of the lesson builder: title, save status, co-editors, and the buttons that fit
 * the user and the place where the lesson is kept. Edits and panels go through the store, which
 * sends them on to the lesson's controller. Exit and the online Present button first ask mayLeave,
 * and go on only if it agrees. A lesson kept by the desktop shell gets file buttons and a Present
 * button of its own.
 */
import '#ui-kit/elements/builder-header/builderHeader.css'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LESSON_EVENT, TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { presentedCard } from '#lesson/commands/presentedCard.ts'
import { isHiddenCard, isTeacherCard } from '#lesson/model/cardKinds.ts'
import { cardsLeft } from '#lesson/model/cardsLeft.ts'
import { CollabUsers } from '#ui-kit/elements/builder-header/CollabUsers.tsx'
import { EditableTitle } from '#ui-kit/elements/builder-header/EditableTitle.tsx'
import {
  BuilderHeaderActionsContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderButton } from '#ui-kit/elements/builder-header/HeaderButton.tsx'
import { HeaderStatus } from '#ui-kit/elements/builder-header/HeaderStatus.tsx'
import { SaveStatus } from '#ui-kit/elements/builder-header/SaveStatus.tsx'
import { Button, type ButtonType } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { othersAmong } from '../carousel/CollaboratorAvatarList.tsx'
import type { BuilderState, BuilderStore } from './BuilderStore.ts'
import { FileButtons } from './FileButtons.tsx'
import { exitLessonFile, presentLessonFile } from './fileActions.ts'
import { leaveBuilder, mayLeave } from './leaveBuilder.ts'

interface BuilderHeaderProps {
  store: BuilderStore
  lessonId: string
  name?: string
  users: BuilderState['users']
  readOnly: boolean
}

export const BuilderHeader = observer(function BuilderHeader({
  store,
  lessonId,
  name,
  users,
  readOnly,
}: BuilderHeaderProps) {
  const { isLocalApp } = store
  const { tools } = lang
  const texts = lang.lesson.builder.header
  const isOnlineTeacher = !isLocalApp && !UserStore.isStudent()
  // A condition that fails leaves false in the list, and the filter drops it. Someone who can edit
  // online gets all five options, an editor in the local app gets three (properties, card notes,
  // card setup), a read-only user online gets print alone, and a read-only user in the local app
  // gets an empty menu.
  const menu = [
    !readOnly && { action: TOOL_NAME.PROPERTIES, text: tools.lessonProperties, icon: 'p-icon-info-circle' },
    !readOnly && { action: TOOL_NAME.CARD_NOTES, text: texts.cardNotes, icon: 'p-icon-file-text' },
    !readOnly && !isLocalApp && { action: TOOL_NAME.THEME, text: tools.theme, icon: 'p-icon-palette' },
    !readOnly && { action: TOOL_NAME.CARD_SETUP, text: tools.cardResolution, icon: 'p-icon-expand' },
    !isLocalApp && { action: TOOL_NAME.PRINT, text: tools.print, icon: 'p-icon-print' },
  ].filter((option) => option !== false)
  // The id stands after the spread so that it replaces the user's own. The first value that is
  // neither null nor undefined wins: without a globalId but with id 7, the result is 7; with
  // neither, the session id serves.
  const others = othersAmong(users).map((user) => ({
    ...user,
    id: user.globalId ?? user.id ?? user.collaborationSessionId,
  }))

  // A title of spaces alone is sent as an empty name, for which the title field shows its
  // placeholder. The store flushes what the stage still holds before this edit goes out.
  const rename = (title: string) =>
    store.sendLessonEvent({ type: LESSON_EVENT.LESSON_PROPERTIES_CHANGED, data: { changes: { name: title.trim() } } })
  // Wraps a way out in the question whether the builder may be left. go runs after mayLeave has
  // settled, so nothing in it happens when the user stays.
  const leaveBy = (go: () => unknown) => async () => (await mayLeave(store)) && go()
  const button = (text: string, icon: string, buttonType: ButtonType, action: () => unknown) => (
    <HeaderButton {...{ text, icon, buttonType, action }} />
  )
  return (
    <ElementBuilderHeader
      wrapperCls="ov-builder-header"
      leftActions={<span className="ov-builder-header__logo p-icon-logo-orvanta" aria-hidden="true" />}
      title={
        <>
          <EditableTitle
            title={name}
            placeholderTxt={lang.lesson.defaultName}
            canEditTitle={!readOnly}
            usePlaceholderWhenEmpty
            onTitleDidChange={rename}
          />
          {!isLocalApp && <Status store={store} readOnly={readOnly} />}
        </>
      }
      rightActions={
        <BuilderHeaderActionsContainer>
          <CollabUsers collabUsers={others} />
          {isOnlineTeacher &&
            !readOnly &&
            button(texts.share, 'p-icon-share', 3, () => store.openPanel(TOOL_NAME.SHARE_URL))}
          {store.shell && <FileButtons store={store} />}
          {button(texts.preview, 'p-icon-preview', 2, store.handlePreviewDidToggle)}
          {isOnlineTeacher &&
            button(
              texts.present,
              'p-icon-play',
              1,
              leaveBy(async () => {
                const card = store.lessonManager.getCurrentCard()
                // Remembers the card for the way back: the next BuilderStore for this lesson
                // selects it, unless the route names a card, and then forgets it.
                if (card) cardsLeft.set(lessonId, card.id)
                // A hidden card, or one that isn't a teacher card, is not kept for the presenter,
                // though it is still remembered for the builder.
                if (card && isTeacherCard(card) && !isHiddenCard(card)) presentedCard.keep(lessonId, card)
                // Loaded at the press, so the builder itself doesn't have to wait for the
                // presenter's code.
                const { openPresenter } = await import('#presenter/session/store/openPresenter.ts')
                await openPresenter({ objectId: lessonId })
              }),
            )}
          {store.shell && button(texts.present, 'p-icon-play', 1, () => presentLessonFile(store))}
          <DropdownButton
            buttonCls="button-tertiary mod-icon"
            iconCls="p-icon-ellipsis-v"
            tooltip={lang.core.header.menu}
            options={menu}
            onSelect={({ action }) => store.openPanel(String(action))}
          />
          <Button
            buttonType={3}
            text={lang.core.header.exit}
            action={leaveBy(() => (store.shell ? exitLessonFile(store) : leaveBuilder()))}
          />
        </BuilderHeaderActionsContainer>
      }
    />
  )
})

/**
 * An observer of its own: edits that go out and come back change pendingSaves often, and then this
 * part is drawn again without the whole header.
 */
const Status = observer(function Status({ store, readOnly }: { store: BuilderStore; readOnly: boolean }) {
  if (readOnly) return <HeaderStatus text={lang.lesson.builder.header.readOnly} look="p-icon-lock" />
  // A refused text outranks a running save. With two edits pending and a refused text, work is
  // false and hasFailed is true, so the failure isn't covered by "saving".
  const isSaving = store.isSaving && !store.hasRefusedText
  return (
    <SaveStatus
      work={isSaving && lang.elementBuilderHeader.saveStatus.saving}
      hasFailed={store.hasRefusedText}
      isSaved
    />
  )
})
