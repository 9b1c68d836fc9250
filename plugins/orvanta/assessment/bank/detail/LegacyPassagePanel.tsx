/*
 * A flyout that writes, changes or deletes a passage, with the text being edited held in a
 * `PassageStore` of its own. Without a call to `load` it writes a new passage; with one it edits
 * the passage given. The base class keeps unsaved work through the draft members overridden here.
 * After a successful save or deletion the panel fires an event for whoever opened it, then closes.
 */
import { type ReactNode, useContext } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import type { Passage } from '../../model/Question.ts'
import { PassageStore } from '../../views/passages/PassageStore.ts'
import { PromptContext } from './PromptContext.ts'

/** Writes or deletes one passage of a bank. */
export class LegacyPassagePanel extends PromptablePanel {
  /**
   * `declare` gives these fields a type but creates nothing at run time. The base constructor
   * already runs `init`, and a real field would afterwards reset `store` to undefined.
   */
  declare title: string
  declare activityBankId: string
  declare store: PassageStore
  declare isSaving?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, SAVED_PASSAGE: 'passage:saved', DELETED_PASSAGE: 'passage:deleted' }
  }

  /**
   * The store has to exist before anything else is called, as `load`, `isDirty` and the draft
   * members all read it.
   */
  override init(options: object): void {
    super.init(options)
    this.store = new PassageStore()
    this.store.begin()
  }

  /**
   * The passage at hand is shown at once, and the stored one follows when it arrives. `edit` must
   * come before `goOn`, because `draftSubject` takes its id from the store. The late answer
   * replaces the text only if there is one and nothing is unsaved, so neither typing nor a
   * restored draft is overwritten.
   */
  override load(passage: Passage): void {
    const { store } = this
    store.edit(passage)
    this.goOn()
    // It may have been changed at another question since this one was opened.
    void store.getPassage(passage.id).then((stored) => stored && !store.currentPassageDirty && store.edit(stored))
  }

  override isDirty(): boolean {
    return this.store.currentPassageDirty
  }

  /**
   * The key of the draft: "passage bees" for the passage with the id `bees`, and "passage biology"
   * for a new one in the bank `biology`. New passages of a bank thus share a key.
   */
  protected override get draftSubject(): string {
    return `passage ${this.store.currentPassage?.id ?? this.activityBankId}`
  }

  /**
   * The whole passage is the draft, including `lastUpdatedOn`. A restored draft therefore still
   * tells which version it was based on.
   */
  protected override get draft(): Partial<Passage> | undefined {
    return this.store.currentPassage
  }

  /** If somebody else has saved it since, saving asks as ever. */
  protected override takeDraft(draft: Partial<Passage>): void {
    this.store.change(draft)
  }

  override _tplContent(): ReactNode {
    const { store, lang } = this
    const { id, title = '', passageText } = store.currentPassage ?? {}
    return (
      <PanelFrame
        title={this.title}
        focusesField
        submitText={lang.bank.actions.save}
        canSubmit={store.currentPassageDirty}
        isBusy={this.isSaving}
        moreActions={
          id && <Button wrapperCls="caution" text={lang.bank.actions.delete} action={() => this.delete(id)} />
        }
        onSubmit={() => this.save()}
        onCancel={() => this.cancelItemClick()}
      >
        <TextField
          label={lang.bank.passage.title}
          autoComplete="off"
          maxLength={500}
          value={title}
          onChange={(title) => store.change({ title })}
        />
        <PassageText
          label={lang.bank.passage.text}
          value={passageText}
          onChange={(passageText) => store.change({ passageText })}
        />
      </PanelFrame>
    )
  }

  /**
   * The bank's id is added because a new passage doesn't have to carry it. If no passage comes
   * back, the panel stays open with its text, and `isSaving` is already reset so that saving can
   * be tried again. The event goes out before closing and carries the stored passage with its id.
   */
  private async save(): Promise<void> {
    this.isSaving = true
    const passage = await this.store.savePassage({ ...this.store.currentPassage, activityBankId: this.activityBankId })
    this.isSaving = false
    if (!passage) return
    this.trigger(this.EVENTS.SAVED_PASSAGE, { passage })
    this.close()
  }

  /**
   * The store is asked only after the teacher has confirmed. If she declines or the deletion
   * fails, no event is sent and the panel stays open.
   */
  private async delete(id: string): Promise<void> {
    const { title, body } = this.lang.bank.passage.delete
    if (!(await confirmRemoval(title, body)) || !(await this.store.deletePassage(id))) return
    this.trigger(this.EVENTS.DELETED_PASSAGE)
    this.close()
  }
}

function PassageText({ label, value, onChange }: { label: string; value?: string; onChange: (html: string) => void }) {
  return (
    <div className="form-row">
      <span className="form-label">{label}</span>
      <RichTextField
        editor="assessmentPassageEditor"
        aria-label={label}
        value={value}
        onChange={({ getData }) => onChange(getData())}
        onPrompt={useContext(PromptContext)}
      />
    </div>
  )
}
