import './comments.css'
import clsx from 'clsx'
import { useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { StageMessage } from '#ui-kit/elements/states/StageMessage.tsx'
import { CommentInput, type CommentInputProps } from './CommentInput.tsx'
import { CommentList, type CommentListProps } from './CommentList.tsx'

interface CommentComponentProps extends CommentInputProps, Omit<CommentListProps, 'focusCommentInput'> {
  /** Beside an attachment, where no comments would leave a gap. */
  isPreview?: boolean
}

/** The comments of a post, and the field for another. */
export function CommentComponent({ isPreview, draftKey, onAddComment, onBegin, ...list }: CommentComponentProps) {
  const input = useRef<HTMLDivElement>(null)
  const isEmpty = !list.comments?.length && !list.commentCount
  const { noCommentTitle, noCommentSubTxt } = lang.previewComment
  // After the older comments have been drawn.
  const showInput = () => requestAnimationFrame(() => input.current?.scrollIntoView({ block: 'nearest' }))
  return (
    <div className={clsx('ov-comments mod-of-post', isEmpty && 'mod-no-comments')}>
      {isEmpty && isPreview ? (
        <StageMessage animate small type="comment" title={noCommentTitle} bodyText={noCommentSubTxt} />
      ) : (
        <CommentList {...list} focusCommentInput={showInput} />
      )}
      <div ref={input}>
        <CommentInput {...{ draftKey, onAddComment, onBegin }} />
      </div>
    </div>
  )
}
