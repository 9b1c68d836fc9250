/*
 * Draws the builder's header: the title with its save status, the main buttons and a menu. It
 * keeps no state, but reads the page and its store, and sends commands either to page.show or to
 * the actions it is given. That way one header serves both the local app and online use. The save
 * button and the status rest on the same test of whether all is saved, and each is an observer of
 * its own, so that what only they read needn't redraw the header.
 */
import '#ui-kit/elements/builder-header/builderHeader.css'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { EditableTitle } from '#ui-kit/elements/builder-header/EditableTitle.tsx'
import {
  BuilderHeaderActionsContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { SaveStatus } from '#ui-kit/elements/builder-header/SaveStatus.tsx'
import { ActionMenu } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { isFieldHeld } from '#ui-kit/elements/inputs/useHeld.ts'
import type { BuilderPage } from './BuilderPage.ts'
import type { BuilderActions } from './onlineActions.ts'

interface BuilderHeaderProps {
  page: BuilderPage
  actions: BuilderActions
}

export const BuilderHeader = observer(function BuilderHeader({ page, actions }: BuilderHeaderProps) {
  const { store, isLocalApp, disableExit } = page
  const { untitled, menu, actions: names } = lang.assessmentBuilder.builderHeader
  // Entries that don't apply are falsy values in the list, so ActionMenu has to skip those. Save
  // is wrapped because its first argument turns it into Save as, and nothing the menu passes may
  // end up there.
  const items = [
    { text: menu.propertiesButtonLbl, icon: 'p-icon-info-circle', run: () => page.show({ kind: 'properties' }) },
    !store.isLBA && {
      text: menu.deliverySettings,
      icon: 'p-icon-gear',
      // Opens the same dialog as the first entry, but on its delivery tab.
      run: () => page.show({ kind: 'properties', tab: 'deliverySettings' }),
    },
    { text: menu.printButtonLbl, icon: 'p-icon-print', run: actions.print },
    { text: menu.saveButtonLbl, icon: 'p-icon-check', run: () => actions.save() },
    isLocalApp && { text: menu.saveAsButtonLbl, icon: 'p-icon-duplicate', run: () => actions.save(true) },
    actions.upload && { text: menu.uploadButtonLbl, icon: 'p-icon-upload', run: actions.upload },
    !disableExit && { text: menu.exitButtonLbl, icon: 'p-icon-sign-out', run: actions.exit },
  ]
  // The wrapper around run keeps whatever Button passes to its action from reaching the command.
  const act = (text: string, icon: string, buttonType: 1 | 2, run: () => unknown) => (
    <Button
      wrapperCls="ov-builder-header__action"
      tooltip={text}
      {...{ text, icon, buttonType }}
      action={() => run()}
    />
  )
  // A title is trimmed before it is stored, so one of spaces alone becomes empty. Enter reveals
  // the current question, if there is one.
  return (
    <ElementBuilderHeader
      wrapperCls="ov-builder-header"
      leftActions={<span className="ov-builder-header__logo p-icon-logo-orvanta" aria-hidden />}
      title={
        <>
          <EditableTitle
            title={store.assessmentSchema.title}
            placeholderTxt={untitled}
            canEditTitle
            maxLength={500}
            usePlaceholderWhenEmpty
            startsSelected={store.isNewAssessment}
            onEnter={() => store.currentQuestion && store.reveal(store.currentQuestion)}
            onTitleDidChange={(title) => store.saveAssessmentProperties({ title: title.trim() })}
          />
          <Status page={page} />
        </>
      }
      rightActions={
        <BuilderHeaderActionsContainer>
          <SaveButton page={page} actions={actions} />
          {act(names.preview, 'p-icon-preview', 2, actions.preview)}
          {!store.isLBA && act(names.deliver, 'p-icon-send-to-device', 1, actions.deliver)}
          <ActionMenu label={lang.core.header.menu} items={items} />
          {!disableExit && <Button buttonType={3} text={lang.core.header.exit} action={() => actions.exit()} />}
        </BuilderHeaderActionsContainer>
      }
    />
  )
})

const SaveButton = observer(function SaveButton({ page, actions }: BuilderHeaderProps) {
  const text = lang.assessmentBuilder.builderHeader.menu.saveButtonLbl
  return <Button buttonType={3} text={text} disabled={isAllSaved(page)} action={() => actions.save()} />
})

const Status = observer(function Status({ page }: { page: BuilderPage }) {
  const { running, hasFailed } = page.store.saver
  // Becomes false at 0 running saves. It shows only when the page names no activity of its own, as
  // that comes first.
  const saving = running > 0 && lang.elementBuilderHeader.saveStatus.saving
  // A new assessment in which nothing is written is shown as neither saved nor unsaved, so isSaved
  // is left undefined for it.
  const isUntouched = page.store.isNewAssessment && !page.hasUnsavedWork
  return (
    <SaveStatus
      work={page.activity ?? saving}
      hasFailed={hasFailed}
      isSaved={isUntouched ? undefined : isAllSaved(page)}
    />
  )
})

function isAllSaved({ store, isLocalApp, isFileBehind, hasUnsavedWork }: BuilderPage): boolean {
  // Asks first whether the work is kept anywhere: the local app goes by canUpload and
  // isFileBehind, online use by whether the assessment is still new. A new online assessment
  // therefore gives false even when nothing is written, and its Save button stays enabled. After
  // that, one unsaved change or a held field is enough for false.
  const isKept = isLocalApp ? store.assessmentSchema.canUpload && !isFileBehind : !store.isNewAssessment
  return Boolean(isKept && store.isSaved && !hasUnsavedWork && !isFieldHeld())
}
