import { ItemService } from '#drive/services/ItemService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { AssessmentQuestionsTab, type QuestionSource } from '#question-types/registry/AssessmentQuestionsTab.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'

type Sections = NonNullable<QuestionSource['assessmentSections']>

export interface PreviewParameters {
  /** An assessment with at least so many questions shows the larger number of them. */
  minPagesForLargePreview?: number
  pagesInLargePreview?: number
  pagesInSmallPreview?: number
}

interface Props extends PreviewParameters {
  itemData: StoreItem & { assessmentSections?: Sections; activityCount?: number }
}

/** A product's questions; of one that costs money only the first few. */
export function MarketplaceAssessmentPreview({ itemData, ...parameters }: Props) {
  const { id = '', price, assessmentSections = [], activityCount } = itemData
  const isLimited = (price?.amount ?? 0) > 0
  const { previewLimitedMsgTitle, previewLimitedMsgBody } = lang.productPage.productPreview
  const source = {
    id,
    serverDomain: AppConfig.getMarketplaceUrl(),
    assessmentSections: isLimited ? firstQuestions(assessmentSections, parameters, activityCount) : assessmentSections,
  }
  const handOver = (tab: AssessmentQuestionsTab) => tab.load(ItemService.updateExternalAssessmentAssets(source))
  return (
    <div className="assessment-preview-container">
      <LegacyViewRenderer key={id} controller={AssessmentQuestionsTab} onComponentDidLoad={handOver} />
      {isLimited && (
        <div className="preview-over-msg">
          <h3 className="preview-over-msg-title">{previewLimitedMsgTitle}</h3>
          <p className="preview-over-msg-body">{previewLimitedMsgBody}</p>
        </div>
      )}
    </div>
  )
}

/** `total` is the number of all questions, where the sections hold only some of them. */
export function firstQuestions(sections: Sections, parameters: PreviewParameters, total?: number): Sections {
  const { minPagesForLargePreview = 10, pagesInLargePreview = 5, pagesInSmallPreview = 3 } = parameters
  const all = sections.flatMap(({ activities = [] }) => activities)
  const shown = all.slice(
    0,
    (total ?? all.length) >= minPagesForLargePreview ? pagesInLargePreview : pagesInSmallPreview,
  )
  return sections.map((section) => ({
    ...section,
    activities: section.activities?.filter((one) => shown.includes(one)),
  }))
}
