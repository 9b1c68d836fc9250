/*
 * Puts a post's comments above the field for another one, and can hide that field behind a button.
 * The props are split here: the draft and the sending go to CommentInput, the rest to CommentList.
 * The list also gets a callback that scrolls the field back into view after older comments were
 * added above it.
 */
import './comments.css'
import clsx from 'clsx'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { StageMessage } from '#ui-kit/elements/states/StageMessage.tsx'
import { CommentInput, type CommentInputProps, isCommentBegun } from './CommentInput.tsx'
import { CommentList, type CommentListProps } from './CommentList.tsx'

interface CommentComponentProps extends CommentInputProps, Omit<CommentListProps, 'focusCommentInput'> {
  /** Beside an attachment, where no comments would leave a gap. */
  isPreview?: boolean
  /** A button opens the field. */
  isFolded?: boolean
}

/** The comments of a post, and the field for another. */
export function CommentComponent(props: CommentComponentProps) {
  const { isPreview, isFolded, draftKey, onAddComment, onBegin, ...list } = props
  const input = useRef<HTMLDivElement>(null)
  // Read once, at the mount: a comment begun under this key opens even a folded field, so the text
  // isn't hidden.
  const [isOpen, setOpen] = useState(() => !isFolded || isCommentBegun(draftKey))
  // The count includes comments that haven't been fetched, so a post with a count of 4 and none at
  // hand isn't empty and its list can offer them.
  const isEmpty = !list.comments?.length && !list.commentCount
  const { noCommentTitle, noCommentSubTxt } = lang.previewComment
  // After the older comments have been drawn.
  const showInput = () => requestAnimationFrame(() => input.current?.scrollIntoView({ block: 'nearest' }))
  const open = () => {
    // Draws the field at once. With an ordinary state update input.current would still be null on
    // the next line, and nothing would get the focus.
    flushSync(() => setOpen(true))
    input.current?.querySelector<HTMLElement>('[role=textbox]')?.focus()
  }
  const block = (
    <div className={clsx('ov-comments ov-stack mod-tight mod-of-post', isEmpty && 'mod-no-comments')}>
      {isEmpty && isPreview ? (
        <StageMessage animate small type="comment" title={noCommentTitle} bodyText={noCommentSubTxt} />
      ) : (
        <CommentList {...list} focusCommentInput={showInput} />
      )}
      {isOpen && (
        <div ref={input}>
          <CommentInput {...{ draftKey, onAddComment, onBegin }} />
        </div>
      )}
    </div>
  )
  // Once open, the field stays open until the component is mounted again, as setOpen is only ever
  // called with true.
  if (isOpen) return block
  // While folded, the block holds the list without the field, and is left out if there are no
  // comments.
  return (
    <>
      <IconButton
        icon="p-icon-comment"
        label={lang.feedComment.activityFeedCommentInput.buttons.comment}
        onClick={open}
      />
      {!isEmpty && block}
    </>
  )
}
