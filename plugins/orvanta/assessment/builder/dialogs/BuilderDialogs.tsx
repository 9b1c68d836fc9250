/*
 * Draws whichever dialog the builder page has open, and the print frame beside it. `page.dialog`
 * decides what is shown: its `kind` picks the component, and the other fields carry what that
 * component needs. Dialogs end by calling `closeDialog` on the page, while their results go to the
 * store, to the builder actions or back to the page. The exit dialog also settles a pending
 * departure through `proceed` or `stay`.
 */
import { observer } from 'mobx-react-lite'
import { Suspense } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import { BuilderExitModal } from '#ui-kit/modals/BuilderExitModal.tsx'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'
import type { ImportModalProps } from '../../import/ImportModal.tsx'
import { succeeds } from '../../views/succeeds.ts'
import type { BuilderPage, Dialog } from '../page/BuilderPage.ts'
import { guests } from '../page/guests.ts'
import type { BuilderActions } from '../page/onlineActions.ts'
import { AssessmentPropertiesModal } from './AssessmentPropertiesModal.tsx'
import { PrintPropertiesModal } from './PrintPropertiesModal.tsx'
import { QuestionPropertiesModal } from './QuestionPropertiesModal.tsx'
import { SectionPropertiesModal } from './SectionPropertiesModal.tsx'

/**
 * Import and preview are loaded when first opened, so their code stays out of the builder's
 * initial load.
 */
const loadImport = () => import('../../import/ImportModal.tsx')
const loadPreview = () => import('./AssessmentPreview.tsx')

interface DialogsProps {
  page: BuilderPage
  actions: BuilderActions
}

/**
 * The key is the dialog's kind, so going from one kind straight to another starts with fresh
 * state. The print frame depends on `printOption` alone and therefore outlives the dialog that set
 * it; `onPrintReady` clears the option and so removes the frame.
 */
export const BuilderDialogs = observer(function BuilderDialogs({ page, actions }: DialogsProps) {
  const { dialog, printOption, isLocalApp, store } = page
  const { AssessmentPrintFrame } = guests
  return (
    <>
      {dialog && <OpenDialog key={dialog.kind} dialog={dialog} page={page} actions={actions} />}
      {printOption && (
        <Suspense>
          <AssessmentPrintFrame
            {...{ isLocalApp, printOption }}
            assessmentId={store.assessmentSchema.id}
            onPrintReady={() => page.set({ printOption: undefined })}
          />
        </Suspense>
      )}
    </>
  )
})

function OpenDialog({ dialog, page, actions }: DialogsProps & { dialog: Dialog }) {
  const { store, closeDialog: onModalExit } = page
  const { deleteQuestion, deleteQuestions, deleteSection, editOrDeliver } = lang.assessmentBuilder.confirmationModals
  switch (dialog.kind) {
    case 'properties':
      return <AssessmentPropertiesModal store={store} tab={dialog.tab} onModalExit={onModalExit} />
    case 'questionProperties':
      return <QuestionPropertiesModal store={store} entry={dialog.entry} onModalExit={onModalExit} />
    case 'sectionProperties':
      return <SectionPropertiesModal store={store} section={dialog.section} onModalExit={onModalExit} />
    case 'printProperties':
      return <PrintPropertiesModal onPrint={(printOption) => page.set({ printOption })} onModalExit={onModalExit} />
    // Questions still untouched are left out, so the slideshow holds just those that someone has
    // worked on.
    case 'preview':
      return (
        <Bundle
          load={loadPreview}
          props={{
            questions: store.questionList.filter((one) => !one.isUntouched).map((one) => one.questionData),
            onModalExit,
          }}
        />
      )
    case 'exit':
      return <ExitQuestion page={page} actions={actions} {...dialog} />
    case 'import': {
      const { section } = dialog
      // A random request goes to the store whole, with its criteria; otherwise just the selected
      // activities are passed. Both put the questions into the section that the dialog was opened
      // for.
      const onImportClick: ImportModalProps['onImportClick'] = (request) =>
        succeeds(
          request.isRandom
            ? store.importActivitiesRandomly(section, request)
            : store.importActivities(section, request.selectedActivities),
        )
      // Whoever closed the dialog before the questions came may have opened another.
      const handleExit = () => page.dialog === dialog && onModalExit()
      return <Bundle load={loadImport} props={{ isActive: true, onImportClick, onModalExit: handleExit }} />
    }
    case 'delete': {
      const { nodes } = dialog
      // The first node decides between section and question wording. With several nodes the body
      // gives their number instead, but the title still follows the first: three questions get the
      // question title and a body with 3 in it.
      const { title, body } = nodes[0]?.nodeType === 'SECTION' ? deleteSection : deleteQuestion
      const bodyText = nodes.length > 1 ? stringFormat(deleteQuestions.body, nodes.length) : body
      const onModalConfirm = () => nodes.map((node) => store.deleteAssessmentItem(node))
      return <ConfirmationModal isActive titleText={title} {...{ bodyText, onModalConfirm, onModalExit }} />
    }
    // Of the two labelled choices, the confirming one delivers.
    case 'editOrDeliver':
      return (
        <ConfirmationModal
          isActive
          titleText={editOrDeliver.title}
          bodyText={editOrDeliver.body}
          noLabel={editOrDeliver.edit}
          yesLabel={editOrDeliver.deliver}
          confirmIcon="p-icon-send-to-device"
          onModalConfirm={actions.deliver}
          onModalExit={onModalExit}
        />
      )
  }
}

/**
 * Asks what to do with unsaved work before leaving. If a question is unfinished, the dialog names
 * its number and offers no plain save.
 */
function ExitQuestion({ page, actions, proceed, stay }: DialogsProps & Extract<Dialog, { kind: 'exit' }>) {
  // Wraps a choice so that it closes the dialog first, then waits for the outcome, and calls
  // exactly one of `proceed` and `stay` if that outcome arrives. Save yields its own result, so a
  // save that returns false keeps the user here; discarding yields true and cancelling false.
  const answer = (isGoing: () => Promise<boolean> | boolean) => async () => {
    page.closeDialog()
    if (await isGoing()) proceed()
    else stay()
  }
  // The local app does not look for unfinished questions, so there the plain save is on offer in
  // every case. Its save is awaited directly, while online it goes through `savedInTime`.
  const unfinished = page.isLocalApp ? undefined : page.unfinished
  const texts = lang.assessmentBuilder.unfinished
  return (
    <BuilderExitModal
      isActive
      isSaveAsVisible={page.store.assessmentSchema.canUpload}
      header={unfinished && stringFormat(texts.title, unfinished.questionNumber)}
      body={unfinished && texts.body}
      onSave={unfinished ? undefined : answer(() => (page.isLocalApp ? actions.save() : savedInTime(actions.save())))}
      onSaveAs={answer(() => actions.save(true))}
      onDontSave={answer(() => true)}
      onCancel={answer(() => false)}
    />
  )
}
