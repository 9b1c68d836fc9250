/*
 * Fetches one standard by its id and draws it as a list of labelled texts. Once rendered, the
 * panel calls `load`, which hands the reply to `setData`; that turns it into `fields` and ends
 * `progress`. `_panelContent` then picks the spinner, the failure with its retry, or the review
 * from those two values, and the retry runs the same `load` again.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItemDetail } from '#foundation/records/Standard.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { StandardsOverlay } from './StandardsOverlay.ts'
import { type ReviewFields, toReviewFields } from './toReviewFields.ts'

/** One standard in full. */
export class StandardDetailPanel extends StandardsOverlay {
  /**
   * `declare` emits no field, so what the base constructor has set under these names isn't reset
   * to undefined.
   */
  declare id?: string
  declare data?: { id?: string }
  declare fields?: ReviewFields
  declare progress?: 'loading' | 'failed'

  override init(options: object): void {
    const { titleLbl, okBtn } = this.lang.standards.detail
    const actionSet = { DONE: { actionIcon: 'button-primary', actionText: okBtn, handler: () => this.close() } }
    // The options come last, so a caller can replace the title or the buttons.
    super.init({ title: titleLbl, actionSet, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    void this.load()
  }

  override async load(): Promise<void> {
    // Without an id nothing is requested and `progress` stays as it was, so an owner can also fill
    // the panel through `setData`.
    const id = this.id || this.data?.id
    if (!id) return
    this.progress = 'loading'
    try {
      this.setData(await StandardsService.getStandard(id))
    } catch (error) {
      ErrorLog.error('StandardDetailPanel -> load', error)
      this.progress = 'failed'
    }
  }

  /**
   * Null still gives a full set of texts for a standard without details, so the review appears
   * with its labels.
   */
  setData(detail?: Partial<StandardItemDetail> | null): void {
    this.fields = toReviewFields(detail)
    this.progress = undefined
  }

  override _panelContent(): ReactNode {
    if (this.progress === 'loading') return <LoadingSpinner />
    if (this.progress === 'failed')
      return <ListFailure title={lang.standards.errors.detailFailed} onRetry={() => void this.load()} />
    return this.fields && <Review fields={this.fields} />
  }
}

function Review({ fields }: { fields: ReviewFields }) {
  const texts = lang.standards.detail
  // A third entry is drawn as help text under the second. The label is also the React key, so no
  // two rows may share one.
  const rows = [
    [texts.notationLbl, fields.code],
    [texts.listIdLbl, fields.altCode],
    [texts.subjectLbl, fields.subject],
    [texts.gradeLbl, fields.educationLevels],
    [texts.languageLbl, fields.language],
    [texts.partOfLbl, fields.standard, fields.standardDescription],
    [texts.setLbl, fields.jurisdiction],
    [texts.creatorLbl, fields.standardCreator],
    [texts.stateLbl, fields.active],
  ]
  return (
    <div className="ov-standard-review">
      <p className="ov-standard-review__wording">{fields.standardText}</p>
      <dl>
        {rows.map(([label, text, more]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>
              {text}
              {more && <span className="help-block">{more}</span>}
            </dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
