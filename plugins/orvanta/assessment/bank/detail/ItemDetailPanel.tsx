/*
 * Chooses how a question is edited by looking up the editor registered for its type. A type with
 * an older panel gets a legacy view wrapped for React; any other gets the form with its sections,
 * and a summary below. On both paths the owner keeps the question, and edits go back to it through
 * `onEdit`.
 */
import { useContext, useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import type { AnswerEditorProps } from '../answers/AnswerEditorProps.ts'
import { isOlderPanel, QuestionEditorRegistry } from '../answers/QuestionEditorRegistry.ts'
import { ItemDetailView } from '../older/ItemDetailView.tsx'
import { sharedTexts } from '../texts.ts'
import { onActivityTypeChange } from './editedQuestion.ts'
import { PromptContext } from './PromptContext.ts'
import { ActivityTypeDropdown } from './pickers.tsx'
import { type FormProps, QuestionFormBase } from './QuestionFormBase.tsx'
import { QuestionSections } from './QuestionSections.tsx'
import { QuestionSummary } from './QuestionSummary.tsx'

/** Edits one question. Its type is chosen when it is made, and stays. */
export function ItemDetailPanel(props: AnswerEditorProps) {
  const { item, onEdit } = props
  // No editor is found for an unknown or missing type. The sections are still shown then, with a
  // message in place of the answers.
  const Editor = QuestionEditorRegistry.fromTypeId(item.activityType?.id)
  if (Editor && isOlderPanel(Editor)) return <OlderDetail item={item} onEdit={onEdit} />
  return (
    <>
      <QuestionFormBase
        title={lang.assessment.builder.forms.questionProperties.headerTxt}
        aside={
          <ActivityTypeDropdown disabled aria-label={sharedTexts().questionTypeLbl} value={item.activityType?.id} />
        }
      >
        <QuestionSections item={item} onEdit={onEdit}>
          {Editor ? <Editor {...props} /> : <p className="ov-muted">{lang.assessmentQuestion.unsupported}</p>}
        </QuestionSections>
      </QuestionFormBase>
      <QuestionSummary item={item} />
    </>
  )
}

/** Holds the older view, which hands the question back when it gets another type. */
function OlderDetail({ item, onEdit }: FormProps) {
  const prompt = useContext(PromptContext)
  // The view is made when the slot mounts, but the effect below needs it on later renders too, so
  // it is held in a ref.
  const activityPanel = useRef<ItemDetailView>(null)

  // The handlers are bound before `render`, so that no event fired while rendering is missed. The
  // returned function hands `ViewSlot` the means to destroy the view.
  const loadActivityPanel = (container: HTMLElement) => {
    const view = new ItemDetailView()
    activityPanel.current = view
    view.bind(view.EVENTS.PROMPT, ({ panel }: { panel: LegacyView }) => prompt(panel))
    // The view works on a copy of its own and gives back the whole question, not single fields.
    // Where it holds none, the question stays as it is.
    view.bind(view.EVENTS.ITEM_CHANGED, () => onEdit((question) => view.itemProps ?? question))
    view.bind(view.EVENTS.ACTIVITY_TYPE_CHANGE, ({ data }: { data: { id: string } }) =>
      onEdit((question) => onActivityTypeChange(question, data.id)),
    )
    void view.render(container)
    return () => view.destroy()
  }
  // Runs at first and again whenever `item` is another object, so an edit made in the view can
  // come back to it this way. The `?.` covers the time before there is a view.
  useEffect(() => activityPanel.current?.load(item), [item])

  return <ViewSlot onMount={loadActivityPanel} />
}
