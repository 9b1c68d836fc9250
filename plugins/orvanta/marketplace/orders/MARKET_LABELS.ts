/*
 * Maps codes of product types and payment states to words in the user's language. Both maps are
 * getters that build a new object at each access, so they follow what `lang` holds then.
 */
import { lang } from '#foundation/locale/lang.ts'

/**
 * A code without an entry gives `undefined`, which callers have to handle.
 */
type Labels = Readonly<Record<string, string | undefined>>

/** What the types of products and the states of payments are called. */
export const MARKET_LABELS = {
  // Both spellings of the learning pack lead to the same label.
  get ITEM_TYPE_LABEL(): Labels {
    const { list, results } = lang.drive
    return {
      CATEGORY: results.categoryLabel,
      ASSESSMENT: list.assessmentLabel,
      ACTIVITYBANK: list.activityBankLabel,
      LESSON: list.lessonLabel,
      ASSIGNMENT: list.assignmentLabel,
      COURSE: list.courseLabel,
      LEARNING_PACK: list.learningPackLabel,
      LEARNINGPACK: list.learningPackLabel,
      LEARNINGACTIVITY: list.learningActivityLabel,
    }
  },

  get PAYMENT_STATUS_LABEL(): Labels {
    const { pendingLabel, paidLabel, chainPaidLabel, refundedLabel, failedLabel } = lang.user.editAccount
    return {
      PENDING: pendingLabel,
      PAID: paidLabel,
      CHAIN_PAID: chainPaidLabel,
      REFUNDED: refundedLabel,
      FAILED: failedLabel,
    }
  },
}
