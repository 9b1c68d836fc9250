/*
 * Wraps the rich text editor for the text of the feed. Each change yields the number of characters
 * left, kept as state for the note below the field, and a `TextChange` for the caller, made from
 * the new HTML and the `content` prop. The count is unknown until the first change, so merely
 * opening a long text shows no note.
 */
import './editor.css'
import clsx from 'clsx'
import { useState } from 'react'
import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Editor, type RichTextEditorProps } from '#ui-kit/rich-text/editor/Editor.ts'
import { LinkifyPlugin } from '#ui-kit/rich-text/editor/LinkifyPlugin.ts'
import { charsLeftOf, describeText, linkRegex, type TextChange } from './describeText.ts'

/**
 * The note comes at 300 characters left, not at 301. At -5 it takes the wording for an exceeded
 * limit, with the number 5.
 */
const WARNED_FROM = 300

/**
 * Made once for the module, so the editor gets the same plugins at each render.
 */
const PLUGINS = [LinkifyPlugin({ target: '_blank' })]

interface ActivityFeedPostEditorProps extends Omit<RichTextEditorProps, 'onChange' | 'content'> {
  content?: string
  onChange?: (change: TextChange) => unknown
  charMax?: number
  /** Shows nothing in the place of `content`. */
  resetValues?: boolean
}

/** The text of a post or a comment. It counts its characters, and warns near the limit. */
export function ActivityFeedPostEditor({
  content = '',
  onChange,
  charMax,
  resetValues,
  ...editor
}: ActivityFeedPostEditorProps) {
  const [charsLeft, setCharsLeft] = useState<number>()
  const handleChange = (html: string) => {
    setCharsLeft(charsLeftOf(html, charMax))
    onChange?.(describeText(html, content, charMax))
  }
  return (
    <div className="ov-feed-text" dir={editor.readOnly ? 'auto' : undefined}>
      <Editor
        {...editor}
        textOnly
        spellCheck
        plugins={PLUGINS}
        content={resetValues ? '' : content}
        onChange={handleChange}
      />
      {charsLeft !== undefined && charsLeft <= WARNED_FROM && (
        <p role="status" className={clsx('ov-feed-text__count ov-num', charsLeft < 0 && 'mod-exceeded')}>
          {charsLeft < 0
            ? stringFormat(lang.feedPost.activityFeedPostInput.exceedLimit, -charsLeft)
            : stringFormat(getSentence(charsLeft, lang.activitylib.labels.charactersRemaining), charsLeft)}
        </p>
      )}
    </div>
  )
}

// Lets code that has the component reach the pattern without importing `describeText`.
ActivityFeedPostEditor.linkRegex = linkRegex
