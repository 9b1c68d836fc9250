/*
 * Draws the form for a post on top of a `PostDraft`, which holds the text, attachments and
 * recipients and does the sending. As an observer the form draws again when the draft changes; its
 * own state covers just whether it was opened and whether the resource panel shows. Input goes to
 * the draft's methods, and the post button hands `send` the host's callbacks. `draft.edited`
 * separates the two uses: editing shows the post's header and a cancel button, a new post the
 * choice of recipients. `ReachNotes` works out from the recipients whom the post will reach.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import type { ResourceAttachmentPanelProps } from '#drive/choosers/ResourceAttachmentPanel.tsx'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { ErrorBlock } from '../../class-page/shell/blocks.tsx'
import { AttachmentList } from '../attachments/AttachmentList.tsx'
import type { EditedPost, NewPost } from '../model/ActivityFeedController.ts'
import type { Attachment, FeedMember } from '../model/feedRecords.ts'
import { ActivityFeedPostHeader } from '../posts/ActivityFeedPostHeader.tsx'
import { askToDelete } from '../posts/askToDelete.ts'
import { ActivityFeedPostEditor } from './ActivityFeedPostEditor.tsx'
import { ActivityFeedPostInputSelector } from './ActivityFeedPostInputSelector.tsx'
import { FeedFileOptions } from './FeedFileOptions.tsx'
import type { PostDraft } from './PostDraft.ts'
import { TooManyAttachmentsModal } from './TooManyAttachmentsModal.tsx'
import { useNextField } from './useNextField.ts'

/**
 * Loaded through `Bundle` when the panel is shown, so the form doesn't carry the drive's code from
 * the start; a failed load closes the panel again.
 */
const loadResourcePanel = () => import('#drive/choosers/ResourceAttachmentPanel.tsx')

const RESOURCE_FILTER = {
  objectTypes: [
    'LEARNINGACTIVITY',
    'URL',
    ...new Set(objectTypesOf('IMAGE', 'LESSON', 'POWERPOINT', 'PDF', 'FLIPCHART', 'DOCUMENT')),
  ],
}

interface ActivityFeedPostInputProps {
  /** A new post, or one that is edited. */
  draft: PostDraft
  /** Those to whom a new post can go. */
  members?: FeedMember[]
  isTeacher?: boolean
  onPostClick?: (post: NewPost) => unknown
  onPostEdited?: (post: EditedPost) => unknown
  onPostCancel?: () => unknown
}

/** Writes a post: its text, its attachments, and of a new one its recipients. */
export const ActivityFeedPostInput = observer(function ActivityFeedPostInput({
  draft,
  members,
  isTeacher = true,
  onPostCancel,
  ...host
}: ActivityFeedPostInputProps) {
  const [showsResources, setShowsResources] = useState(false)
  // Set on the first focus and not taken back while the form is mounted, so it doesn't fold up
  // when focus leaves.
  const [isOpen, setOpen] = useState(false)
  const { edited, recipients } = draft
  // The same `round` is the key of the editor below: a new round mounts a fresh editor, so no
  // inner state of the last one stays.
  const { holder, noteSender } = useNextField(draft.round)
  useUnsaved(draft.hasChanges, !edited)
  // The draft stays when the page goes, but not what stands in the field of recipients.
  useEffect(() => () => draft.typeRecipient(''), [draft])
  const {
    activityFeedPostInput: { labels },
    multiSelect,
  } = lang.feedPost
  const handleRemove = async (attachment: Attachment) => {
    const { deletePrompt, deletionMessage } = lang.feedAttachment.attachmentListItem
    // Undefined for a new post and false for a file just added: both are removed without a
    // question. An attachment that is already posted needs the user's yes.
    const isPosted = edited?.attachments.attachmentList.some(({ id }) => id === attachment.id)
    if (!isPosted || (await askToDelete(deletePrompt, deletionMessage))) draft.remove(attachment)
  }
  const resourcePanel: ResourceAttachmentPanelProps = {
    allowMultiSelect: true,
    filter: RESOURCE_FILTER,
    onPanelCancel: () => setShowsResources(false),
    onPanelSubmit: (items) => {
      draft.addResources(items)
      setShowsResources(false)
    },
  }
  // An edited post alone is made inert during sending; a new one stays open, so the next can be
  // begun meanwhile.
  return (
    // What is typed while a changed post is stored would go with its dialog.
    // biome-ignore lint/a11y/noStaticElementInteractions: only hears that one of its fields is used
    <div
      ref={holder}
      className={clsx('ov-post-input', !isOpen && !edited && !draft.hasChanges && 'mod-closed')}
      inert={Boolean(edited) && draft.isSending}
      onFocus={() => setOpen(true)}
    >
      {edited && <ActivityFeedPostHeader {...edited} previewMode />}
      <ActivityFeedPostEditor
        key={draft.round}
        placeholder={labels.inputPlaceHolder}
        content={draft.text}
        onChange={draft.changeText}
      />
      <AttachmentList
        isEdit
        attachments={draft.attachmentList}
        isTeacher={isTeacher}
        onAttachmentDelete={handleRemove}
      />
      {draft.errorMsg && <ErrorBlock>{draft.errorMsg}</ErrorBlock>}
      <div className="ov-post-input__row ov-buttons mod-end">
        {!edited && (
          <ActivityFeedPostInputSelector
            {...{ members, recipients, isTeacher }}
            onTextChange={draft.typeRecipient}
            onChange={draft.chooseRecipients}
          />
        )}
        <FeedFileOptions
          disableFileButtons={draft.disableAttachButtons}
          onResourceClick={() => setShowsResources(true)}
          onFilesSelected={draft.addFiles}
        />
        {edited && <Button text={labels.cancel} action={() => onPostCancel?.()} />}
        <Button
          buttonType={1}
          text={labels.post}
          disabled={!draft.canPost}
          isLoading={draft.isSending}
          action={() => {
            // Called in the click and ahead of `send`, before the draft's state changes and the
            // button with it.
            noteSender()
            return draft.send(host)
          }}
        />
      </div>
      {/* Below the row, as they come and go while its list is open. */}
      {!edited && recipients.length === 0 && draft.hasChanges && (
        <p className="help-block">{isTeacher ? multiSelect.message : multiSelect.messageStudent}</p>
      )}
      {isTeacher && draft.hasChanges && <ReachNotes {...{ members, recipients }} isEdited={Boolean(edited)} />}
      {draft.typedRecipient && (
        <p className="help-block" role="status">
          {stringFormat(multiSelect.notChosen, draft.typedRecipient)}
        </p>
      )}
      {showsResources && (
        <Bundle load={loadResourcePanel} props={resourcePanel} onFailure={() => setShowsResources(false)} />
      )}
      <TooManyAttachmentsModal
        active={draft.showTooManyAttachmentsModal}
        onExit={() => draft.set({ showTooManyAttachmentsModal: false })}
      />
    </div>
  )
})

interface ReachNotesProps {
  members?: FeedMember[]
  recipients: FeedMember[]
  isEdited: boolean
}

/** Whom a post reaches, or doesn't, although its author may think otherwise. */
function ReachNotes({ members = [], recipients, isEdited }: ReachNotesProps) {
  const { reach } = lang.feedPost
  const hasParent = (people: FeedMember[]) => people.some(({ type }) => type === 'PARENT')
  const classes = recipients.filter(({ type }) => type === 'SECTION')
  // Classes outrank groups: with Maths 5B and Blue table chosen, `crowds` is Maths 5B alone.
  // Groups stand in if no class is chosen.
  const crowds = classes.length > 0 ? classes : recipients.filter(({ type }) => type === 'GROUP')
  // With a class chosen only classes are summed, so that a pupil in both a class and its group
  // isn't counted twice: a class with 3 and a group with 2 give 3. Without a class, the counts of
  // all recipients are added.
  const without = (classes.length > 0 ? classes : recipients).reduce(
    (count, { withoutSignIn = 0 }) => count + withoutSignIn,
    0,
  )
  // True when somebody is chosen beside a crowd: 1 crowd among 2 recipients gives the note, while
  // 2 classes by themselves don't, nor does a lone parent.
  const isAlsoForOne = crowds.length > 0 && crowds.length < recipients.length
  const toParents = isEdited ? reach.parentsKeepMail : reach.parentsGetMail
  // A parent among the recipients gives the text on mail. Failing that, a new post tells that
  // parents aren't meant if there are any to choose, and an edited one says nothing.
  const ofParents = hasParent(recipients) ? toParents : !isEdited && hasParent(members) && reach.parentsNotMeant
  // Conditions that don't hold leave false, which the filter drops before the notes are joined.
  // Where mail isn't allowed, whichever text on parents was due gives way to the one on missing
  // mail; if none was due, none appears.
  const notes = [
    !isEdited &&
      isAlsoForOne &&
      stringFormat(reach.alsoClass, listNames(crowds.map(({ displayName = '' }) => displayName))),
    without > 0 && stringFormat(reach.withoutSignIn, without),
    ofParents && !AppConfig.allowEmail() ? lang.security.errorCodes['error.feed.no.mail'] : ofParents,
  ].filter(Boolean)
  return (
    <>
      {notes.length > 0 && <p className="help-block">{notes.join(' ')}</p>}
      {!isEdited && hasParent(recipients) && <MailNote />}
    </>
  )
}
