/*
 * Switches between reading and writing passages, depending on whether the store has a
 * `currentPassage`. The store holds the list, the passage on show and the draft; these components
 * observe it and call its actions. What concerns the question or the saving goes to the owner
 * through callbacks. Beginning or editing fills `currentPassage` and brings up the form;
 * cancelling, or a save that the store completes, empties it and brings back the reading view.
 */
import './passages.css'
import { observer } from 'mobx-react-lite'
import { useEffect, useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AriaMenuItem } from '#ui-kit/elements/buttons/AriaMenuItem.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ButtonDropdown } from '#ui-kit/elements/buttons/ButtonDropdown.tsx'
import { FormInput } from '#ui-kit/elements/inputs/FormInput.tsx'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { CloseButton } from '#ui-kit/modals/CloseButton.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import type { Passage } from '../../model/Question.ts'
import { PassageEditor } from '../PassageEditor.tsx'
import { PassageItem } from './PassageItem.tsx'
import type { PassageStore } from './PassageStore.ts'

export interface PassagePanelProps {
  /**
   * Must outlive the panel if a draft is to be found again on reopening, since the draft is kept
   * there.
   */
  store: PassageStore
  /** None while the assessment has never been saved. */
  assessmentId?: string
  /** That of the current question. */
  currentPassageId?: string
  readOnly?: boolean
  /** Its owner has the store `edit` a new passage. */
  onPassageBegin: () => unknown
  /** Its owner saves the store's `currentPassage`. */
  onSavePassage: () => Promise<unknown>
  /** Without a passage, "No Passage" was chosen. */
  onPassageSelect: (passage?: Passage) => unknown
  onPassageDelete: (id: string) => unknown
  onClose: () => unknown
}

/** The passages of an assessment: to choose one for a question, and to write them. */
export const PassagePanel = observer(function PassagePanel(props: PassagePanelProps) {
  const { store, assessmentId, currentPassageId, onClose } = props
  useEffect(() => {
    if (assessmentId) store.loadPassages(assessmentId)
  }, [store, assessmentId])
  // Skips the request when that passage is already on show, as after a choice or a save here. The
  // passage on show is not a dependency: choosing another one must not make the effect fetch the
  // question's earlier passage again.
  useEffect(() => {
    if (store.passageSchemaItem.id !== currentPassageId) store.getPassage(currentPassageId)
  }, [store, currentPassageId])
  return (
    <div className="ab-passages-panel__inner">
      <header className="ab-passage-panel__header ov-row">
        <h2 className="ov-grow">{lang.assessmentPassage.passagePanel.heading}</h2>
        <CloseButton onClose={onClose} />
      </header>
      {store.currentPassage ? <EditView {...props} passage={store.currentPassage} /> : <ReadView {...props} />}
    </div>
  )
})

const ReadView = observer(function ReadView(props: PassagePanelProps) {
  const { store, readOnly, onPassageBegin: create, onPassageSelect, onPassageDelete } = props
  const { passageItem, passagePanel } = lang.assessmentPassage
  const choose = async (id?: string) => {
    const passage = await store.getPassage(id)
    // With an id, undefined means that loading failed or that a later choice has overtaken this
    // one, so the question keeps what it had. Without an id, undefined is the expected answer and
    // is reported as "No Passage".
    if (passage || !id) onPassageSelect(passage)
  }
  const handleDelete = async (id: string) => {
    const isSure = await confirmRemoval(passageItem.delete, passagePanel.passageDeletePrompt.body)
    // The owner hears of it only after the store reports the passage as gone; a refusal or a
    // failed request leaves the question's link alone.
    if (isSure && (await store.deletePassage(id))) onPassageDelete(id)
  }
  // The added entry has an empty id, which `choose` and the store both take as no passage.
  const entries = [...store.passageSchema, { id: '', title: passageItem.noPassageTitle }]
  // The store binds its actions to itself, so `store.edit` can be passed as a bare function. The
  // plus button shows only while a passage is on show, as the empty state has a create button of
  // its own.
  return (
    <>
      {store.passageSchema.length > 0 && !readOnly && (
        <div className="ab-passages-panel__choice">
          <ButtonDropdown
            icon="p-icon-caret-down"
            title={store.passageSchemaItem.id ? store.passageSchemaItem.title : passageItem.noPassageTitle}
            menuItems={entries.map(({ id, title = '' }) => (
              <AriaMenuItem key={id} text={title} handler={() => choose(id)} />
            ))}
          />
          {store.passageSchemaItem.id && (
            <Button icon="p-icon-plus" tooltip={lang.assessmentPassage.passageItem.create} action={create} />
          )}
        </div>
      )}
      <PassageItem
        passageSchemaItem={store.passageSchemaItem}
        hasOthers={store.passageSchema.length > 0}
        readOnly={readOnly}
        onAddPassageClick={create}
        onEdit={store.edit}
        onDelete={handleDelete}
      />
    </>
  )
})

/**
 * Has no copy of the fields: each change goes straight to the store, which merges it into the
 * draft and marks it dirty.
 */
const EditView = observer(function EditView({
  store,
  passage,
  onSavePassage,
}: PassagePanelProps & { passage: Partial<Passage> }) {
  const texts = lang.assessmentPassage.passagePanel
  const id = useId()
  const [isSaving, setSaving] = useState(false)
  // Asks only if something was changed. Calling `edit` without a passage drops the draft, and the
  // panel then returns to the reading view.
  const cancel = async () => {
    if (!store.currentPassageDirty || (await askToDiscard())) store.edit()
  }
  // Waits for the owner's save. If the store reports a failure, the draft is still there and the
  // form can be used again.
  const save = async () => {
    setSaving(true)
    await onSavePassage()
    setSaving(false)
  }
  // While saving, `inert` blocks the whole form, title and text included, and not just the button.
  return (
    <fieldset className="ab-passages-panel__form" inert={isSaving}>
      <FormInput
        id={id}
        autoFocus
        label={texts.title}
        placeholder={texts.placeholderTitle}
        maxLength={500}
        value={passage.title ?? ''}
        onChange={({ target }) => store.change({ title: target.value })}
      />
      <div className="form-row">
        <span className="form-label">{texts.content}</span>
        <PassageEditor
          aria-label={texts.content}
          placeholder={texts.placeholderText}
          content={passage.passageText}
          onChange={(passageText) => store.change({ passageText })}
        />
      </div>
      <div className="ab-passages-panel__buttons">
        <Button text={texts.cancel} action={cancel} />
        <Button
          buttonType={1}
          text={passage.id ? texts.save : texts.create}
          isLoading={isSaving}
          disabled={!store.currentPassageDirty}
          action={save}
        />
      </div>
    </fieldset>
  )
})
