/*
 * Draws the panels a student sees while working on an assignment: the instructions with the
 * result, the student's own response, and previews of assessments and lessons. The panels get the
 * response through props and report clicks through callbacks; only the lesson preview loads
 * something itself. Progress in an assessment is found by matching a resource or a lesson card
 * with the trackers in `assessmentTrackersInfo`. Whether an assessment can be started depends on
 * `onStart` being passed and on the status of that tracker.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { formatScore } from '#classes/class-page/delivered/assignments/assignmentParts.tsx'
import { kindLabel } from '#drive/list/itemLabels.ts'
import { LessonCards } from '#drive/previews/LessonCardPlayer.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { isHandedOut } from '#lesson/model/cardKinds.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type {
  AssessmentTrackerInfo,
  AssignmentResource,
  StudentAssignment,
} from '#tenant-server/contract/assignments.ts'
import { SpokenStatus } from '#ui-kit/elements/builder-header/HeaderStatus.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { OpenFailure } from '../../frame/OpenFailure.tsx'
import { formatMoment, InstructionsView, Sheet, StatusTags } from '../Sheet.tsx'
import { AssignmentService } from '../services/AssignmentService.ts'
import { iconOfType } from './AssignmentTree.tsx'
import type { ResponseDraft } from './ResponseDraft.ts'

interface StudentInstructionsProps {
  response: StudentAssignment
  onOpen: (resource: AssignmentResource) => void
}

/**
 * What a student sees first: how the work stands, its result once that is shown, the instructions, and what there is to do.
 * On a phone the contents are out of sight.
 */
export function StudentInstructions({ response, onOpen }: StudentInstructionsProps) {
  const { assignmentTracker: tracker, totalScore, notes } = response
  const { builder, responder, scoring } = lang.assignment
  const texts = lang.class.assignments
  // The result block below appears for a score or for notes with content. With notes alone its
  // heading speaks of feedback instead of a result, and no number is drawn.
  const score = formatScore(totalScore, tracker.score)
  return (
    <Sheet title={builder.instructionsTitle}>
      <p className="ov-sheet__line">
        <span className="p-icon-clock-o ov-sheet__note">{stringFormat(texts.due, formatMoment(tracker.dueDate))}</span>
        <StatusTags {...response} />
        {tracker.status === 'CLOSED' && <span className="ov-tag">{texts.closed}</span>}
      </p>
      {(score || hasContent(notes)) && (
        <div className="ov-sheet__result">
          <h3>{score ? responder.resultTitle : scoring.feedbackLabel}</h3>
          {score && <b className="ov-num">{score}</b>}
          <SanitizedHtml isBlock text={notes} />
        </div>
      )}
      <InstructionsView
        instructions={tracker.instructions}
        emptyText={tracker.resources.length === 0 && builder.noInstructions}
      />
      <ResourceButtons
        label={builder.options.teacherResourcesNodeLabel}
        resources={tracker.resources}
        onOpen={onOpen}
      />
    </Sheet>
  )
}

interface ResourceButtonsProps extends Pick<StudentInstructionsProps, 'onOpen'> {
  label: string
  resources: AssignmentResource[]
}

function ResourceButtons({ label, resources, onOpen }: ResourceButtonsProps) {
  // An empty list draws nothing, so callers can pass their resources without checking first.
  if (resources.length === 0) return null
  return (
    <ul aria-label={label}>
      {resources.map((resource) => (
        <li key={resource.id}>
          <button type="button" className="list-item" onClick={() => onOpen(resource)}>
            <span className={iconOfType(resource.objectType)} aria-hidden />
            <span className="ov-cut">{resource.name}</span>
          </button>
        </li>
      ))}
    </ul>
  )
}

/** What the student or the group has added, but for the lesson that is the group's response. */
export const attachmentsOf = ({ resources, groupAssignmentDTO }: StudentAssignment): AssignmentResource[] =>
  resources.filter(({ id }) => id !== groupAssignmentDTO?.lesson?.id)

interface OwnResponseProps extends StudentInstructionsProps {
  /** A group has none, and writes in its lesson. */
  draft?: ResponseDraft
  /**
   * Decides between the text field and plain reading. A draft can still be passed when this is
   * false, and its text is then shown read-only.
   */
  canEdit: boolean
  onAdd: () => void
  onPrompt: (panel: LegacyView) => void
}

/** What the student has written and attached. Of a group with a lesson these are the attachments alone, if there can be any. */
export const OwnResponse = observer(function OwnResponse(props: OwnResponseProps) {
  const { response, draft, canEdit, onOpen, onAdd, onPrompt } = props
  const { builder, responder } = lang.assignment
  const { saved, saving } = lang.elementBuilderHeader.saveStatus
  const label = builder.options.studentResourcesNodeLabel
  const attachments = attachmentsOf(response)
  // With a group lesson the text part is not the response itself. The title then names the
  // attachments, and the text for a missing response is left out.
  const hasLesson = response.groupAssignmentDTO?.lesson !== undefined
  const title = hasLesson ? label : responder.responseTitle
  // The text field needs both the right to edit and a draft. Otherwise the text is read-only, and
  // the draft's text goes before `response.textResponse`, which may be older than what was typed.
  const open = canEdit ? draft : undefined
  // Without an open draft there is no state. A saved draft reads as saved only if it has text, so
  // an untouched empty field claims nothing. An unsaved draft reads as not saved yet after a
  // failure, and as saving until then.
  const state = open && (open.isSaved ? open.text && saved : open.hasFailed ? responder.notSavedYet : saving)
  // A group's lesson is shown elsewhere, so with no attachments and no way to add any, this sheet
  // would be an empty frame.
  if (hasLesson && !canEdit && attachments.length === 0) return null
  return (
    <Sheet title={title} aside={state && <span className="ov-sheet__note">{state}</span>}>
      {open ? (
        <>
          <SpokenStatus text={state} />
          <RichTextField
            editor="assignmentResponseEditor"
            aria-label={title}
            rows={6}
            value={open.text}
            forceUpdate
            onChange={(event) => open.write(event.getData())}
            onPrompt={onPrompt}
          />
        </>
      ) : (
        <InstructionsView
          instructions={draft?.text ?? response.textResponse}
          emptyText={!hasLesson && attachments.length === 0 && responder.noResponse}
        />
      )}
      <ResourceButtons label={label} resources={attachments} onOpen={onOpen} />
      {canEdit && <Button mod="full" icon="p-icon-photo" text={responder.addFiles} action={onAdd} />}
    </Sheet>
  )
})

interface PreviewProps {
  item: StudentAssignment
  resource: AssignmentResource
  /** None while the response isn't open. */
  onStart?: (info: AssessmentTrackerInfo) => void
}

/** An assessment of the assignment, with how far the student is in it. One that was deleted or had no questions isn't open to them. */
export function AssessmentPreviewItem({ item, resource, onStart }: PreviewProps) {
  // Trackers name the assessment itself, so they are compared with the resource's `objectId` and
  // not with its `id`. A missing list and a list without a match both give undefined.
  const info = item.assignmentTracker.assessmentTrackersInfo?.find(
    ({ assessmentId }) => assessmentId === resource.objectId,
  )
  // A tracker brings the status tag, and with `onStart` also the button. With `onStart` but no
  // tracker the student reads that the assessment isn't open to them. With neither, just the name
  // and kind remain, since a closed response has nothing to start.
  return (
    <Sheet title={resource.name} aside={info && <AssessmentStatus info={info} />}>
      <p className="ov-sheet__line">
        <span className={`object-label ov-grow ${iconOfType('ASSESSMENT')}`}>{kindLabel('ASSESSMENT')}</span>
        {onStart && info && <StartButton info={info} onStart={onStart} />}
      </p>
      {onStart && !info && <p className="ov-sheet__note">{lang.assessmentPlayer.errors.notFound}</p>}
    </Sheet>
  )
}

/** The cards of a teacher's lesson. A card's questions start from it. */
export function LessonPreviewPanel({ item, resource, onStart }: PreviewProps) {
  // The resource's `id` is the key of the load, while the request takes its `objectId` and the id
  // of the student's response.
  const load = useLoaded(resource.id, () => AssignmentService.viewTeacherLesson(resource.objectId, item.id))
  // Counts from zero and indexes both the cards and `infos`.
  const [currentPage, setCurrentPage] = useState(0)
  const [showFullPreview, setShowFullPreview] = useState(false)
  const lesson = load.value?.lesson
  // Failure is checked before the missing lesson. The other way round, a failed load would show
  // the waiting skeleton and never offer the retry.
  if (load.hasFailed) return <OpenFailure isRefused={isRefusal(load.failure)} onRetry={load.reload} />
  if (!lesson) return <div className="ov-skeleton ov-sheet__waiting" />
  // Holds one entry for each card that is handed out, undefined where the card has no section or
  // no tracker matches it. Dropping those entries would shift the rest, and `currentPage` would
  // then pick the tracker of another card. The check of `section` comes before its `id` is read,
  // because a card may have none.
  const infos = (lesson.cards ?? [])
    .filter(isHandedOut)
    .map(({ assessmentSection: section }) =>
      item.assignmentTracker.assessmentTrackersInfo?.find((one) => section && one.assessmentSectionId === section.id),
    )
  const info = infos[currentPage]
  // The page numbers, counted from one, of the cards that have questions. If `infos` is
  // [undefined, a, undefined, b], this gives [2, 4]. On the first card the hint then names 2 and
  // 4, and on the second the status of a takes its place.
  const numbers = infos.flatMap((one, index) => (one ? index + 1 : []))
  // Built once and placed either in the sheet or in the window. The page is kept in this
  // component's state, so the student stays on the same card when the window opens or closes.
  const content = (
    <>
      <LessonCards
        isHandout
        itemData={lesson}
        currentIdx={currentPage}
        showFullPreview={showFullPreview}
        navigationDidClick={setCurrentPage}
      />
      {onStart && numbers.length > 0 && (
        <p className="ov-sheet__line">
          <span className="ov-sheet__note ov-grow">
            {info ? (
              <AssessmentStatus info={info} />
            ) : (
              stringFormat(lang.assignment.builder.preview.questionsHint, listNames(numbers.map(String)))
            )}
          </span>
          <StartButton info={info} onStart={onStart} />
        </p>
      )}
    </>
  )
  const preview = (
    <Button
      icon="p-icon-search-plus"
      text={lang.drive.details.actions.preview}
      action={() => setShowFullPreview(true)}
    />
  )
  // The cards are in one place at a time: while the window is open, the sheet behind it has only
  // its title and the preview button.
  return (
    <Sheet title={resource.name} aside={preview}>
      {showFullPreview ? (
        <ModalWindow title={resource.name} wrapperCls="ov-lesson-dialog" onClose={() => setShowFullPreview(false)}>
          <ModalWindowBody>{content}</ModalWindowBody>
        </ModalWindow>
      ) : (
        content
      )}
    </Sheet>
  )
}

/**
 * A status other than `CREATED` and `STARTED` reads as finished.
 */
function AssessmentStatus({ info: { status } }: { info: AssessmentTrackerInfo }) {
  const texts = lang.assignment.responder
  if (status === 'CREATED') return <span className="ov-tag">{texts.notStartedAssessmentLabel}</span>
  if (status === 'STARTED') return <span className="ov-tag info">{texts.startedAssessmentLabel}</span>
  return <span className="ov-tag success">{texts.endedAssessmentLabel}</span>
}

function StartButton({ info, onStart }: { info?: AssessmentTrackerInfo } & Required<Pick<PreviewProps, 'onStart'>>) {
  const { startAssessment, resumeAssessment } = lang.assignment.builder.preview
  // Resumes only what was started. Without a tracker, as on a lesson card without questions, the
  // button is there but disabled, and `info!` in the action relies on that.
  return (
    <Button
      icon="p-icon-play"
      text={info?.status === 'STARTED' ? resumeAssessment : startAssessment}
      disabled={!info || info.status === 'ENDED'}
      action={() => onStart(info!)}
    />
  )
}
