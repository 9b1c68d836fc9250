import { useEffect, useEffectEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { afterPress } from '#ui-kit/rich-text/editor/afterPress.ts'
import { ActivityFeedPostEditor } from '../editor/ActivityFeedPostEditor.tsx'
import { describeText, type TextChange } from '../editor/describeText.ts'
import { useNextField } from '../editor/useNextField.ts'

export interface CommentInputProps {
  /** What a begun comment is kept by. */
  draftKey: string
  /** The field is emptied once this has settled well. */
  onAddComment?: (content: string) => unknown
  /** Keeps the post on the page while something is begun under it. Gives back what ends that. */
  onBegin?: () => () => void
}

/** What is begun under a post is still there after a look at another page, or on a page that was loaded again. */
const drafts = new TabDrafts<TextChange>('comment', { staysOnDevice: true })

export const isCommentBegun = (draftKey: string) => Boolean(drafts.get(draftKey))

export function CommentInput({ draftKey, onAddComment, onBegin }: CommentInputProps) {
  const [{ text, round }, setDraft] = useState<{ text?: TextChange; round: number }>(() => ({
    text: drafts.get(draftKey),
    round: 0,
  }))
  const [hasFocus, setFocus] = useState(false)
  const [isSending, setSending] = useState(false)
  const { holder, noteSender } = useNextField(round)
  const isBegun = Boolean(text?.rawContent)
  const begin = useEffectEvent(() => onBegin?.())
  useEffect(() => (isBegun ? begin() : undefined), [isBegun])
  useUnsaved(isBegun || isSending, true)
  // A post has another field beside its attachment.
  useEffect(() => {
    const take = (text?: TextChange) =>
      setDraft((own) => (own.text === text || !(own.text?.rawContent || text) ? own : { ...own, text }))
    return drafts.follow(draftKey, take)
  }, [draftKey])
  const write = (change: TextChange) => {
    setDraft({ text: change, round })
    if (change.rawContent) drafts.set(draftKey, change)
    else drafts.delete(draftKey)
  }
  const handleSend = async () => {
    if (!text || isSending) return
    noteSender()
    setSending(true)
    // The comment may stand in the feed before its answer is here, and whoever writes on would send it twice.
    setDraft({ round: round + 1 })
    setFocus(false)
    try {
      await onAddComment?.(text.content)
      if (drafts.get(draftKey) === text) drafts.delete(draftKey)
    } catch (failure) {
      const later = drafts.get(draftKey)
      const back = later && later !== text ? describeText(text.content + later.content, '') : text
      setDraft({ text: back, round: round + 2 })
      drafts.set(draftKey, back)
      showRefusal(failure, lang.feedComment.errors.notSent)
    } finally {
      setSending(false)
    }
  }
  return (
    <div ref={holder} className="ov-comment-input ov-buttons mod-end">
      <ActivityFeedPostEditor
        key={round}
        placeholder={lang.feedPost.activityFeedPostInput.labels.commentInputPlaceHolder}
        content={text?.content}
        onChange={write}
        onFocus={() => setFocus(true)}
        onBlur={() => afterPress(() => setFocus(false))}
      />
      {(hasFocus || isBegun || isSending) && (
        <Button
          buttonType={1}
          text={lang.feedComment.activityFeedCommentInput.buttons.comment}
          disabled={!isBegun || text?.exceedLimit}
          isLoading={isSending}
          action={handleSend}
        />
      )}
    </div>
  )
}
