/*
 * Shows a teacher the work in one response and lets her open, download or copy what is attached.
 * `ResponseContents` decides which parts appear; the group's lesson and each opened resource load
 * their own details when they are drawn. Attachments are listed with pictures in full view beneath
 * their row, and others open in a window. Copying to the drive is left to the caller through
 * `onDownload`.
 */
import { Fragment, useState } from 'react'
import { Awaited } from '#classes/class-page/shell/blocks.tsx'
import { canDownload, downloadItem } from '#drive/details/download.ts'
import { ItemPreview } from '#drive/details/ItemPreview.tsx'
import { LessonCards, type PreviewedLesson } from '#drive/previews/LessonCardPlayer.tsx'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { DriveItemService } from '#drive/services/DriveItemService.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { AssignmentResource, StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import { iconOfType } from '../builder/AssignmentTree.tsx'
import { loadResource } from '../resources.ts'
import { InstructionsView } from '../Sheet.tsx'
import { STUDENT_RESPONSE_STATUS } from '../services/ASSIGNMENT_STATUS_CONSTANTS.ts'
import { ScoringAssessmentList } from './ScoringAssessmentList.tsx'

interface ResponseContentsProps {
  response: StudentAssignment
  /** The teacher wants a copy in her drive. */
  onDownload: (resource: AssignmentResource) => void
}

/** What a student or a group has done: text or lesson, attachments and assessments. */
export function ResponseContents({ response, onDownload }: ResponseContentsProps) {
  const texts = lang.assignment.scoring
  const { id, groupAssignment, groupAssignmentDTO, lessonCategoryObjectId, assignmentTracker } = response
  // The lesson can come from either of two fields, and `lessonCategoryObjectId` goes first. Only
  // its `id` is used.
  const lesson = lessonCategoryObjectId ?? groupAssignmentDTO?.lesson
  // The lesson has its own part, so it must not be listed again as an attachment. Without a lesson
  // the comparison is with undefined, and the resources stay in the list.
  const resources = response.resources.filter((resource) => resource.id !== lesson?.id)
  // Work that wasn't started shows this note alone, without attachments or assessments.
  if (response.status === STUDENT_RESPONSE_STATUS.NOT_STARTED)
    return (
      <p className="ov-sheet__note">
        {groupAssignment ? texts.groupNotStartedMessage : texts.studentNotStartedMessage}
      </p>
    )
  // The first part is left out only if there are attachments but no lesson and no text. A response
  // with nothing at all keeps it, and reads that there is no response. The assessment list has the
  // status as its key, so a change of status mounts it afresh.
  return (
    <>
      {(lesson || hasContent(response.textResponse) || resources.length === 0) && (
        <div className="ov-sheet__part">
          <h3>{groupAssignment ? texts.groupResponseTitle : texts.studentResponseTitle}</h3>
          {lesson ? (
            <GroupLesson id={lesson.id} />
          ) : (
            <InstructionsView instructions={response.textResponse} emptyText={lang.assignment.responder.noResponse} />
          )}
        </div>
      )}
      {resources.length > 0 && (
        <div className="ov-sheet__part">
          <h3>{groupAssignment ? texts.groupResourcesTitle : texts.studentResourcesTitle}</h3>
          <ResponseResourceList items={resources} onDownload={onDownload} />
        </div>
      )}
      {Boolean(assignmentTracker.assessmentTrackersInfo?.length) && (
        <div className="ov-sheet__part">
          <h3>{texts.assessmentsTitle}</h3>
          <ScoringAssessmentList key={response.status} studentAssignmentId={id} />
        </div>
      )}
    </>
  )
}

function GroupLesson({ id }: { id: string }) {
  // The lesson's cards are in the item's details, so they are fetched by id before anything is
  // drawn.
  const answer = useLoaded(id, () => DriveItemService.getItemDetail(id))
  return (
    <Awaited answer={answer}>{({ driveEntry }) => <LessonCards itemData={driveEntry as PreviewedLesson} />}</Awaited>
  )
}

function ResponseResourceList({
  items,
  onDownload,
}: { items: AssignmentResource[] } & Pick<ResponseContentsProps, 'onDownload'>) {
  // The attachment whose window is open, or undefined for none. One value for the whole list means
  // that one window at most is open.
  const [shown, setShown] = useState<AssignmentResource>()
  return (
    <div>
      {items.map((item) => (
        <Fragment key={item.id}>
          <div className="ov-attachment-row">
            <button type="button" className="list-item mod-slim" onClick={() => setShown(item)}>
              <span className={`ov-builder-tree__icon ${iconOfType(item.objectType)}`} aria-hidden />
              <bdi className="ov-cut">{item.name}</bdi>
            </button>
            <IconButton icon="p-icon-folder" label={lang.drive.details.actions.add} onClick={() => onDownload(item)} />
          </div>
          {isOfKind(item.objectType, 'IMAGE') && <Picture resource={item} />}
        </Fragment>
      ))}
      {shown && <ResourceWindow resource={shown} onClose={() => setShown(undefined)} />}
    </div>
  )
}

/** Most homework is a photo: it is read where it is scored. */
function Picture({ resource: { id } }: { resource: AssignmentResource }) {
  // Each picture loads its details as soon as its row is drawn, without a click.
  const answer = useLoaded(id, () => loadResource(id))
  return <Awaited answer={answer}>{(item) => <ItemPreview item={item} />}</Awaited>
}

function ResourceWindow({ resource: { id, name }, onClose }: { resource: AssignmentResource; onClose: () => void }) {
  // This component is mounted only while its window is open, so the details are requested on
  // opening. `loadResource` sets `canDownload` on the item from its copy right, because teachers
  // open files here that belong to their students.
  const answer = useLoaded(id, () => loadResource(id))
  return (
    <ModalWindow title={name} wrapperCls="ov-lesson-dialog" onClose={onClose}>
      <ModalWindowBody>
        <Awaited answer={answer}>
          {(item) => (
            <>
              <ItemPreview item={item} isFull />
              {canDownload(item) && (
                <p className="ov-sheet__line">
                  <Button
                    icon="p-icon-download"
                    text={lang.drive.details.actions.download}
                    action={() => downloadItem(item)}
                  />
                </p>
              )}
            </>
          )}
        </Awaited>
      </ModalWindowBody>
    </ModalWindow>
  )
}
