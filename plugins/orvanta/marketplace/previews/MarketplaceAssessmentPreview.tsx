/*
 * Shows an assessment's questions through a legacy view inside React. It first decides whether the
 * preview is limited, shortens the sections if so, and hands the result to the tab once the view
 * has loaded. The same decision puts the message about the limit over the questions.
 */
import { ItemService } from '#drive/services/ItemService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { AssessmentQuestionsTab, type QuestionSource } from '#question-types/registry/AssessmentQuestionsTab.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { firstQuestions, type PreviewParameters } from '../product/previewLength.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'

/**
 * Taken from QuestionSource, so that the sections fit what the tab loads.
 */
type Sections = NonNullable<QuestionSource['assessmentSections']>

interface Props extends PreviewParameters {
  itemData: StoreItem & { assessmentSections?: Sections; activityCount?: number; isPreviewCut?: boolean }
}

/** A product's questions; of one that is still to be bought only the first few. */
export function MarketplaceAssessmentPreview({ itemData, ...parameters }: Props) {
  const { id = '', price, assessmentSections = [], activityCount } = itemData
  // A given `isPreviewCut` decides, even when it is false; only without it does the price count. A
  // price of 5 without the flag limits the preview, 5 with the flag false doesn't, and a missing
  // price counts as 0 and so as free.
  const isLimited = itemData.isPreviewCut ?? (price?.amount ?? 0) > 0
  const { previewLimitedMsgTitle, previewLimitedMsgBody } = lang.productPage.productPreview
  const source = {
    id,
    serverDomain: AppConfig.getMarketplaceUrl(),
    assessmentSections: isLimited ? firstQuestions(assessmentSections, parameters, activityCount) : assessmentSections,
  }
  // Runs when the view has loaded. The view's key joins the id and the limit, so a change of
  // either mounts a new view, which gets its questions anew.
  const handOver = (tab: AssessmentQuestionsTab) => tab.load(ItemService.updateExternalAssessmentAssets(source))
  return (
    <div className="assessment-preview-container">
      <LegacyViewRenderer
        key={`${id} ${isLimited}`}
        controller={AssessmentQuestionsTab}
        onComponentDidLoad={handOver}
      />
      {isLimited && (
        <div className="preview-over-msg">
          <h3 className="preview-over-msg-title">{previewLimitedMsgTitle}</h3>
          <p className="preview-over-msg-body">{previewLimitedMsgBody}</p>
        </div>
      )}
    </div>
  )
}
