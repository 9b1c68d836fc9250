/*
 * Lets a teacher attach a passage to a question, change it or take it off. With a passage attached
 * it shows a preview; without one, a dropdown of the bank's passages and a button for a new one.
 * Writing happens in a `LegacyPassagePanel` opened as a flyout, whose events lead back to the same
 * `attach` that the dropdown uses.
 */
import { useContext, useState } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { Passage } from '../../model/Question.ts'
import { passageTexts } from '../texts.ts'
import { LegacyPassagePanel } from './LegacyPassagePanel.tsx'
import { PromptContext } from './PromptContext.ts'
import { NO_PASSAGE, PassageDropdown } from './pickers.tsx'
import type { FormProps } from './QuestionFormBase.tsx'

/** The text that a question is about: one of the bank's, or a new one. */
export function PassageSection({ item, onEdit }: FormProps) {
  const prompt = useContext(PromptContext)
  const { crud } = passageTexts()
  // Sets `passage` and `passageId` together, so that the two can't disagree. Called without a
  // passage it clears both, which detaches the passage but deletes nothing from the bank.
  const attach = (passage?: Passage) => onEdit((question) => ({ ...question, passage, passageId: passage?.id }))

  const openPanel = (title: string) => {
    const panel = new LegacyPassagePanel({ title, activityBankId: item.activityBankId })
    // Only an attached passage is loaded. Otherwise the panel stays with the new passage that it
    // began with.
    if (item.passage?.id) panel.load(item.passage)
    // Attaching again after an edit matters too: the question holds the passage itself, so the
    // preview would otherwise go on showing the old text.
    panel.bind(panel.EVENTS.SAVED_PASSAGE, ({ passage }: { passage: Passage }) => attach(passage))
    // The passage is gone from the bank by now, so the question must not keep pointing to it.
    panel.bind(panel.EVENTS.DELETED_PASSAGE, () => attach())
    prompt(panel)
  }

  // The id decides, not the object: a passage without an id counts as none.
  return item.passage?.id ? (
    <SelectedPassageView
      passage={item.passage}
      disabled={item.isProtected}
      onPassageDelete={() => attach()}
      onPassageEdit={() => openPanel(crud.editHeaderTxt)}
    />
  ) : (
    <PassageChooser
      activityBankId={item.activityBankId}
      onCreateNewPassage={() => openPanel(crud.createHeaderTxt)}
      onPassageSelect={attach}
    />
  )
}

interface SelectedPassageViewProps {
  passage: Passage
  disabled?: boolean
  /** It is only taken from this question. */
  onPassageDelete: () => void
  onPassageEdit: () => void
}

/**
 * Taking the passage off changes only the question, so only the question's protection blocks it.
 * Editing changes the passage itself and is blocked by either. With a protected passage on an open
 * question, the cross works and the pencil doesn't.
 */
function SelectedPassageView({ passage, disabled, onPassageDelete, onPassageEdit }: SelectedPassageViewProps) {
  const texts = passageTexts()
  return (
    <dl className="ov-bank-passage read-only-selection">
      <dt>{texts.passageSelectedLbl}</dt>
      <dd className="ov-row">
        <b className="ov-grow">{passage.title}</b>
        <Button icon="p-icon-times" tooltip={texts.removePassageTT} disabled={disabled} action={onPassageDelete} />
        <Button
          icon="p-icon-pencil"
          tooltip={texts.editPassageTT}
          disabled={disabled || passage.isProtected}
          action={onPassageEdit}
        />
      </dd>
      <dt>{texts.previewLbl}</dt>
      <dd>
        <SanitizedHtml isBlock wrapperCls="selected-passage-preview" text={passage.passageText} />
      </dd>
    </dl>
  )
}

interface PassageChooserProps {
  activityBankId?: string
  onCreateNewPassage: () => void
  onPassageSelect: (passage: Passage) => void
}

/**
 * Has no disabled state of its own. `QuestionSections` leaves the whole section out for a
 * protected question without a passage.
 */
function PassageChooser({ activityBankId, onCreateNewPassage, onPassageSelect }: PassageChooserProps) {
  const texts = passageTexts()
  // The choice stays here until the button is pressed, so browsing the dropdown doesn't touch the
  // question. It starts at `NO_PASSAGE`, which keeps the button disabled, and does so again after
  // a passage was attached and removed, since this component is unmounted in between.
  const [passage, setPassage] = useState<Passage>({ id: NO_PASSAGE })
  return (
    <>
      <div className="ov-row create-new-passage-wrap">
        <Button icon="p-icon-plus" text={texts.createNewPsgLbl} action={onCreateNewPassage} />
        <span className="ov-muted">{texts.orLbl}</span>
      </div>
      <div className="ov-bank-passage__choice">
        <Field label={texts.choosePassage}>
          {(control) => (
            <PassageDropdown {...control} activityBankId={activityBankId} value={passage.id} onSelect={setPassage} />
          )}
        </Field>
        <Button
          text={texts.selectBtnLbl}
          disabled={passage.id === NO_PASSAGE}
          action={() => onPassageSelect(passage)}
        />
      </div>
    </>
  )
}
