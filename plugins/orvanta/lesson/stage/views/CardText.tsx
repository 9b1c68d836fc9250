import './views.css'
import { computed } from 'mobx'
import { observer } from 'mobx-react-lite'
import { lazy, type MouseEvent, Suspense, useEffect, useMemo } from 'react'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { beginningOf } from '#foundation/richText/beginningOf.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { DefaultEditorStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { THUMB_MODES } from '../card/modes.ts'
import type { ViewProps } from '../card/ViewProps.ts'
import { pageAddress } from './addresses.ts'
import type { CardTextEditor } from './CardTextEditor.tsx'
import { EditorStateStore } from './EditorStateStore.ts'
import { withMarkerStyles } from './withMarkerStyles.ts'

export interface CardTextProps {
  view: ViewProps
  /** The colour of the box or shape around it. */
  fill?: string
  placeholder?: string
  /** What typing starts from where there is no text yet. */
  blank?: string
}

let LoadedEditor: typeof CardTextEditor | undefined
let loading: Promise<{ default: typeof CardTextEditor }> | undefined

/** All texts of a card wait for the same one. */
function loadEditor() {
  loading ??= import('./CardTextEditor.tsx').then((piece) => {
    LoadedEditor = piece.CardTextEditor
    return { default: LoadedEditor }
  })
  return loading
}

const LazyEditor = lazy(loadEditor)

/** The words of a text box or a shape: plain HTML, and an editor only while they are typed. */
export const CardText = observer(function CardText({ view, fill, placeholder, blank = '' }: CardTextProps) {
  const { model, cardId, textEditable, onComponentEvent } = view
  const { content = '' } = model.blob
  const { template } = model.styles
  const isSmall = THUMB_MODES.has(view.mode)
  const html = useMemo(() => withMarkerStyles(isSmall ? beginningOf(content) : content, fill), [content, isSmall, fill])
  const { interactiveEnable } = view
  // Many texts that are moved together would take seconds to be made safe and typeset anew at each step.
  const text = useMemo(() => {
    const handleClick = (event: MouseEvent) => openLink(event, interactiveEnable)
    return <SanitizedHtml isBlock wrapperCls="ov-card-text" text={html} onClick={handleClick} />
  }, [html, interactiveEnable])
  const isChosen = useMemo(() => computed(() => EditorStateStore.editingId === model.id), [model.id])
  const isEditing = Boolean(textEditable) && isChosen.get()
  // Chosen once for each opening, as another class would be another editor.
  const Editor = useMemo(() => (isEditing ? (LoadedEditor ?? LazyEditor) : undefined), [isEditing])

  useEffect(() => {
    // The first letter may follow the press at once.
    if (textEditable && !LoadedEditor) loadEditor().catch((error) => ErrorLog.error('CardText -> loadEditor', error))
  }, [textEditable])

  function handleChange(value: string, old: string): void {
    const raise = (type: string, changes: Record<string, unknown>) =>
      onComponentEvent({ src: view, type, data: { cardId, component: model, changes }, typedInto: model.id })
    raise(COMPONENT_EVENT.UPDATE, { blob: [{ property: 'content', old, value }] })
    if (template) raise(COMPONENT_EVENT.STYLES_UPDATE, { styles: [{ property: 'template', old: template }] })
  }

  const still = content
    ? text
    : placeholder && (
        <div className="ov-card-text mod-placeholder" style={{ fontSize: Number(DefaultEditorStyle['font-size']) }}>
          <p>{placeholder}</p>
        </div>
      )
  if (!Editor) return still
  return (
    <Suspense fallback={still}>
      <Editor
        componentId={model.id}
        content={template?.content ?? (content || blank)}
        stored={content}
        fill={fill}
        selectAll={Boolean(template)}
        applyDefaultStyle={!template}
        placeholder={placeholder}
        changeNotifyDelay={view.changeNotifyDelay}
        onChange={handleChange}
      />
    </Suspense>
  )
})

/** A link opens beside the lesson, and only where content is live. */
function openLink(event: MouseEvent, isLive?: boolean): void {
  const href = (event.target as Element).closest('a')?.getAttribute('href')
  if (!href) return
  event.preventDefault()
  const address = href.startsWith('mailto:') ? href : pageAddress(href)
  if (address && isLive) window.open(address, '_blank', 'noopener')
}
