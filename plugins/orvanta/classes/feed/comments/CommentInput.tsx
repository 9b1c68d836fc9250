import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { afterPress } from '#ui-kit/rich-text/editor/afterPress.ts'
import { ActivityFeedPostEditor } from '../editor/ActivityFeedPostEditor.tsx'
import type { TextChange } from '../editor/describeText.ts'
import { useNextField } from '../editor/useNextField.ts'

export interface CommentInputProps {
  /** What a begun comment is kept by. */
  draftKey: string
  /** The field is emptied once this has settled well. */
  onAddComment?: (content: string) => unknown
}

/** What is begun under a post is still there after a look at another page. */
const drafts = new Map<string, TextChange>()

export function CommentInput({ draftKey, onAddComment }: CommentInputProps) {
  const [{ text, round }, setDraft] = useState<{ text?: TextChange; round: number }>(() => ({
    text: drafts.get(draftKey),
    round: 0,
  }))
  const [hasFocus, setFocus] = useState(false)
  const [isSending, setSending] = useState(false)
  const { holder, noteSender } = useNextField(round)
  useUnsaved(Boolean(text?.rawContent), true)
  const write = (change: TextChange) => {
    if (change.rawContent) drafts.set(draftKey, change)
    else drafts.delete(draftKey)
    setDraft({ text: change, round })
  }
  const handleSend = async () => {
    if (!text || isSending) return
    noteSender()
    setSending(true)
    try {
      await onAddComment?.(text.content)
      // What was typed meanwhile stays.
      if (drafts.get(draftKey) === text) drafts.delete(draftKey)
      setDraft((draft) => (draft.text === text ? { round: round + 1 } : draft))
      setFocus(false)
    } catch (failure) {
      showRefusal(failure, lang.feedComment.errors.notSent)
    } finally {
      setSending(false)
    }
  }
  return (
    <div ref={holder} className="ov-comment-input">
      <ActivityFeedPostEditor
        key={round}
        placeholder={lang.feedPost.activityFeedPostInput.labels.commentInputPlaceHolder}
        content={text?.content}
        onChange={write}
        onFocus={() => setFocus(true)}
        onBlur={() => afterPress(() => setFocus(false))}
      />
      {(hasFocus || text?.rawContent) && (
        <Button
          buttonType={1}
          text={lang.feedComment.activityFeedCommentInput.buttons.comment}
          disabled={!text?.rawContent || text.exceedLimit}
          isLoading={isSending}
          action={handleSend}
        />
      )}
    </div>
  )
}
