/*
 * Lists the parents of one student and lets a teacher resend an invitation, remove a parent or ask
 * for the invitation form. readParents merges registered and pending parents into one shape, and
 * the registered flag then decides what a row shows and which call removes it. After a removal
 * that succeeded the list is loaded again; a resent invitation changes nothing in it. Opening the
 * form is left to the caller.
 */
import { inBold, showSuccess } from '#drive/notices.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DetailSection } from '../shell/blocks.tsx'
import { deleteAfterQuestion } from '../shell/deleteAfterQuestion.ts'
import { ParentInviteService } from './ParentInviteService.ts'

/**
 * One shape for both kinds. Only a pending parent can be sent the invitation again.
 */
interface Parent {
  /** A pending parent's is the address. */
  id: string
  registered: boolean
  email: string
  displayName?: string
}

interface StudentParentsViewProps {
  classId: string
  studentId: string
  onInviteParentsDidClick: () => void
}

/** A student's registered parents, then the invited ones. */
export function StudentParentsView({ classId, studentId, onInviteParentsDidClick }: StudentParentsViewProps) {
  const { value: parents, hasFailed, reload } = useLoaded(studentId, () => readParents(studentId))
  const { header, empty } = lang.class.roster.detail.parents
  // A failure comes first. While the list is loading, parents is undefined, so its length isn't 0
  // and no note claims that there are no parents.
  const note = hasFailed ? empty.error : parents?.length === 0 && empty
  // The invite button also waits for the list, so it is absent while loading. A row is reloaded
  // away only if remove returned true; otherwise the list stays as it is.
  return (
    <DetailSection title={header}>
      <div className="ov-stack mod-tight">
        {note && (
          <div>
            <b>{note.headerTxt}</b>
            <p className="ov-class-note">{note.bodyTxt}</p>
          </div>
        )}
        {parents?.map((parent) => (
          <ParentListItem
            key={parent.id}
            parent={parent}
            onResendInviteDidClick={() => resend(classId, studentId, parent)}
            onRemoveParentDidClick={async () => (await remove(studentId, parent)) && reload()}
          />
        ))}
        {parents && <Button icon="p-icon-envelope" text={empty.inviteBtn} action={() => onInviteParentsDidClick()} />}
      </div>
    </DetailSection>
  )
}

interface ParentListItemProps {
  parent: Parent
  onResendInviteDidClick: () => unknown
  onRemoveParentDidClick: () => unknown
}

function ParentListItem({ parent, onResendInviteDidClick, onRemoveParentDidClick }: ParentListItemProps) {
  // A parent without a display name is shown by address, in the row as well as in the tooltip of
  // the remove button.
  const { registered, email, displayName = email } = parent
  const texts = lang.class.roster.detail.parents
  return (
    <div className="ov-class-line">
      <span className="ov-class-row">
        <bdi className="ov-cut" title={displayName}>
          {displayName}
        </bdi>
        <small className="ov-cut">{registered ? email : texts.pending}</small>
      </span>
      {!registered && (
        <Button
          buttonType={3}
          icon="p-icon-send-to-device"
          tooltip={stringFormat(texts.resend, email)}
          action={onResendInviteDidClick}
        />
      )}
      <Button
        buttonType={3}
        icon="p-icon-trash-o"
        tooltip={stringFormat(texts.remove, displayName)}
        action={onRemoveParentDidClick}
      />
    </div>
  )
}

async function readParents(studentId: string): Promise<Parent[]> {
  const { registeredParents, pendingParents } = await ParentInviteService.getStudentFamily(studentId)
  // id and registered stand after the spread, so they win over fields of the same name in the
  // record. The id is the React key of a row and, for a registered parent, also what unlinkParent
  // is given.
  return [
    ...registeredParents.map((parent) => ({ ...parent, registered: true, id: parent.globalId })),
    ...pendingParents.map((parent) => ({ ...parent, registered: false, id: parent.email })),
  ]
}

async function resend(sectionId: string, studentId: string, { email }: Parent): Promise<void> {
  const { toasterError, toasterResendSuccess, toasterResendError } = lang.class.invitePanel
  try {
    // The same call as in the form, with one student and one address.
    const { errors } = await ParentInviteService.sendInviteByStudent({
      sectionId,
      parentStudentInviteDTOList: [{ studentId, emails: [email] }],
    })
    // A refused address doesn't throw: it comes back in errors, and only a failed request reaches
    // the catch.
    if (errors.length > 0) showError(toasterError)
    else showSuccess(toasterResendSuccess)
  } catch (failure) {
    showRefusal(failure, toasterResendError)
  }
}

async function remove(studentId: string, { id, registered, email }: Parent): Promise<boolean> {
  const texts = lang.class.roster.detail.parents.removeModal
  // The message is put together as HTML, so the plain part in the middle has to be escaped before
  // it is joined to the bold ones.
  const msg = `${inBold(texts.warning)} ${escapeHtml(texts.warningMsg)} ${inBold(texts.prompt)}`
  const { header: title, removeBtn: yesText, cancelBtn: noText } = texts
  const question = { title, msg, yesText, noText, errorText: registered ? texts.unlinkFailMsg : texts.uninviteFailMsg }
  // The call is wrapped in a function so that it doesn't start before the question is put. The two
  // kinds need different keys: the id for a registered parent, the address for a pending one.
  const isGone = await deleteAfterQuestion(question, () =>
    registered ? ParentInviteService.unlinkParent(studentId, id) : ParentInviteService.uninviteParent(email, studentId),
  )
  if (isGone) showSuccess(registered ? texts.unlinkSuccessMsg : texts.uninviteSuccessMsg)
  // Tells the view whether to load the list again.
  return isGone
}
