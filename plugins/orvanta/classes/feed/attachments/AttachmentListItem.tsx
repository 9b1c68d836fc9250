/*
 * Draws one attachment as a row with its icon, title, kind and state, due date, instructions and
 * menu. What a press and the menu do comes from attachmentActions, which is given the handlers of
 * the parent. In edit mode that step is skipped and a remove button calls the delete handler
 * directly. Two helpers at the end put the texts together, one for the kind of a poll and one for
 * the state.
 */
import clsx from 'clsx'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { PollTypeNaming } from '#presenter/polls/results/PollTypeNaming.ts'
import { ATTACHMENT_FILE_DATA } from '#tenant-server/contract/feed.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import type { Attachment } from '../model/feedRecords.ts'
import { PostDate } from '../posts/PostDate.tsx'
import { ATTACHMENT_DATA, ATTACHMENT_STATUSES, hasFailed, kindOf } from './AttachmentConst.ts'
import { AttachmentDropdownMenu } from './AttachmentDropdownMenu.tsx'
import { AttachmentIcon } from './AttachmentIcon.tsx'
import { type AttachmentHandlers, attachmentActions } from './attachmentActions.ts'

export interface AttachmentListItemProps extends AttachmentHandlers {
  attachment: Attachment
  /**
   * False when left out here, whereas AttachmentList passes true unless it is told otherwise. It
   * decides where a press on a poll, an assessment or an assignment leads.
   */
  isTeacher?: boolean
  /** It can only be removed. */
  isEdit?: boolean
  /**
   * Only 'deliver' has an effect, and only when there is no deletion, status or link to describe
   * first.
   */
  verb?: string
}

export function AttachmentListItem({
  attachment,
  isTeacher = false,
  isEdit,
  verb,
  ...handlers
}: AttachmentListItemProps) {
  const { deleted, dueAt, instructions, pollTypeId } = attachment
  const { attachmentListItem: texts, attachmentListItemDisplayText: names } = lang.feedAttachment
  const { name, tint } = ATTACHMENT_DATA[kindOf(attachment)]
  // This is || and not ??, so that an empty text also gives way to the name of the kind.
  const title = joinMeta(nameOfPoll(attachment), attachment.title) || names[name]
  // In edit mode open stays undefined, so the row below becomes a plain div instead of a button,
  // and the menu gets an empty list.
  const { open, options = [] } = isEdit ? {} : attachmentActions(attachment, isTeacher, handlers)
  const content = (
    <>
      <AttachmentIcon attachment={attachment} />
      <span className="ov-attachment__words">
        {/* In the place of its title, a file that has failed says why. Behind a poll's kind, its question needs room. */}
        <b
          className={hasFailed(attachment) ? undefined : clsx('ov-cut', pollTypeId && 'mod-lines')}
          dir="auto"
          title={title}
        >
          {title}
        </b>
        <span className="ov-attachment__info ov-muted ov-small">
          {joinMeta((hasFailed(attachment) && attachment.fileName) || names[name], describeState(attachment, verb))}
        </span>
        {dueAt > 0 && !deleted && (
          <span className="ov-attachment__info ov-muted ov-small">
            {texts.due} <PostDate time={dueAt} />
          </span>
        )}
        {instructions && (
          <span className="ov-attachment__info ov-muted ov-small ov-cut">{TextUtils.get(instructions)}</span>
        )}
      </span>
    </>
  )
  return (
    <div className={clsx('ov-attachment', tint, deleted && 'mod-deleted', hasFailed(attachment) && 'mod-failed')}>
      {open ? (
        <button type="button" className="ov-attachment__main" onClick={() => open()}>
          {content}
        </button>
      ) : (
        <div className="ov-attachment__main">{content}</div>
      )}
      <AttachmentDropdownMenu label={stringFormat(lang.class.tree.menuLbl, title)} options={options} />
      {isEdit && (
        <IconButton
          icon="p-icon-times"
          label={texts.delete}
          onClick={() => handlers.onAttachmentDelete?.(attachment)}
        />
      )}
    </div>
  )
}

/** Several polls about one card are told apart by their kind. */
function nameOfPoll({ pollTypeId, optionCount }: Attachment): string {
  // The naming takes a list of options while the attachment holds just their number, so blank ones
  // are made up: an optionCount of 4 gives four, a missing one gives none.
  const activityOptions = Array.from({ length: optionCount ?? 0 }, () => ({ id: '', optionText: '' }))
  return pollTypeId ? PollTypeNaming.getPollTypeName({ activityType: { id: pollTypeId }, activityOptions }) : ''
}

/**
 * The first match wins: deletion, then a status with a text, then the host of a link, then
 * delivery. A deleted file whose upload had failed is thus described as deleted. Undefined means
 * that there is nothing to add to the kind.
 */
function describeState({ type, status, deleted, url = '' }: Attachment, verb?: string): string | undefined {
  const { attachmentListItem: texts, attachmentListItemDisplayText: names, preview } = lang.feedAttachment
  // Their quotient is printed in front of MB, so the limit has to be counted in kilobytes: 20480
  // divided by 1024 would read 20 MB.
  const { MAX_UPLOAD_SIZE, KILOBYTE } = ATTACHMENT_FILE_DATA
  const states: Record<string, string> = {
    [ATTACHMENT_STATUSES.UPLOADING]: names.loading,
    [ATTACHMENT_STATUSES.UPLOAD_COMPLETE]: names.loaded,
    [ATTACHMENT_STATUSES.UPLOAD_FAILED]: texts.uploadFailed,
    [ATTACHMENT_STATUSES.UPLOAD_FAILED_FILE_TOO_LARGE]: `${texts.uploadFailedFileTooLarge} ${MAX_UPLOAD_SIZE / KILOBYTE} MB`,
    [ATTACHMENT_STATUSES.ADD_TO_RESOURCES_COMPLETE]: lang.feedPost.attachments.added,
  }
  if (deleted) return preview.deletedTitle
  if (states[status ?? '']) return states[status ?? '']
  // The check comes first because new URL throws on an address it can't parse, which would break
  // the drawing of the row. Path and query are left out of the text.
  if (type === 'URL') return URL.canParse(url) ? new URL(url).host : undefined
  return verb === 'deliver' ? texts.delivered : undefined
}
