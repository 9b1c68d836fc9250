/*
 * Collects a source and a number, then asks the server to copy that many randomly drawn questions
 * into the bank. The panel doesn't choose the source itself: its button triggers
 * SHOW_RESOURCE_BROWSER, and whoever answers hands the chosen item to attachQuestionSource. Until
 * then the number field and the submit button are disabled. After the copying, ITEMS_IMPORTED
 * carries the result out and the panel closes.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import type { ImportSourceType } from '../../model/Constants.ts'
import { showFailure } from '../../views/showFailure.ts'
import { ItemBankService } from '../services/ItemBankService.ts'
import { countText } from '../texts.ts'

interface Source {
  name: string
  sourceId: string
  sourceType: ImportSourceType
  total: number
}

/** Copies some questions of a bank, an assessment or a lesson, drawn at random. */
export class ImportRandomQuestionsPanel extends FormPanel {
  declare title: string
  declare activityBankId: string
  declare source?: Source
  declare count: number

  override get EVENTS() {
    return { ...super.EVENTS, SHOW_RESOURCE_BROWSER: 'resource-browser:show', ITEMS_IMPORTED: 'items:imported' }
  }

  override init(options: object): void {
    // The options come last, so a caller may set another title or starting count.
    super.init({ title: this.lang.bank.actions.importRandom, count: 1, ...options })
  }

  override isDirty(): boolean {
    // A chosen source or count is never reported as unsaved work.
    return false
  }

  attachQuestionSource(item?: ListedItem): void {
    // Without an item or its objectId nothing changes, so an earlier source stays chosen.
    if (!item?.objectId) return
    // The dialog offers these kinds alone.
    const sourceType = item.objectType as ImportSourceType
    this.source = { name: item.name, sourceId: item.objectId, sourceType, total: Number(item.activityCount) }
    // The count can't exceed what the source holds: a count of 5 becomes 3 for a source with 3
    // questions. It isn't raised again when a larger source is chosen later.
    this.count = Math.min(this.count, this.source.total)
  }

  override _tplContent(): ReactNode {
    // The source's total is also the upper limit of the number field; before a source is chosen,
    // that limit is 1.
    const { source, lang } = this
    return (
      <PanelFrame
        title={this.title}
        submitText={lang.assessmentImport.modal.import}
        canSubmit={Boolean(source)}
        isBusy={this.isBusy}
        onSubmit={() => this.importQuestions()}
        onCancel={() => this.close()}
      >
        <p className="ov-muted">{lang.bank.random.hint}</p>
        <div className="ov-bank-source ov-card">
          {source && (
            <p className="ov-bank-line ov-grow">
              <b className="ov-cut">{source.name}</b>
              <small>{countText(source.total)}</small>
            </p>
          )}
          <Button
            icon="p-icon-folder-open"
            text={lang.bank.random.choose}
            action={() => this.trigger(this.EVENTS.SHOW_RESOURCE_BROWSER)}
          />
        </div>
        <Field label={lang.assessmentImport.modal.count}>
          {(control) => (
            <NumberInput
              {...control}
              min={1}
              max={source?.total ?? 1}
              disabled={!source}
              value={this.count}
              onChange={(count) => this.set('count', count)}
            />
          )}
        </Field>
      </PanelFrame>
    )
  }

  private async importQuestions(): Promise<void> {
    const { source, count, activityBankId } = this
    // The button is disabled without a source already; this check also lets the compiler treat
    // source as present below.
    if (!source) return
    await this.submit(
      async () => {
        // The event and the closing belong to the submitted task, so they are skipped when the
        // request fails. The error then goes to showFailure, and the panel keeps its source and
        // count.
        const { sourceId, sourceType } = source
        const draw = { sourceId, sourceType, count, activityBankId }
        const { data } = await ItemBankService.importRandomByCriteria(draw)
        this.trigger(this.EVENTS.ITEMS_IMPORTED, { data })
        this.close()
      },
      (error) => showFailure('ImportRandomQuestionsPanel -> import', error, this.lang.assessmentImport.modal.failed),
    )
  }
}
