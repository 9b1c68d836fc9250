/*
 * Flattens a standard's nested record into the texts of its review. Missing values become empty
 * texts, while `active` has a wording for both cases.
 */
import { builtInName } from '#foundation/locale/builtInName.ts'
import type { StandardItemDetail } from '#foundation/records/Standard.ts'

/**
 * Derived from the returned object, so a field added there is part of the type at once.
 */
export type ReviewFields = ReturnType<typeof toReviewFields>

/** A standard as its review shows it: texts only, empty for what isn't known. */
export function toReviewFields(detail?: Partial<StandardItemDetail> | null) {
  const { code, standardText, subject, language, altCode, learningStandard, jurisdiction, active, educationLevels } =
    detail ?? {}
  // Grades are ranked by their raw names and translated afterwards, because `rankOf` compares with
  // `K` itself. The names 3, K, 10, 1 rank as 3, -1, 10, 1 and come out as K, 1, 3, 10.
  return {
    code: code ?? '',
    standardText: standardText ?? '',
    subject: builtInName(subject?.title),
    language: builtInName(language?.name),
    altCode: altCode ?? '',
    standard: learningStandard?.title ?? '',
    standardDescription: learningStandard?.description ?? '',
    standardCreator: learningStandard?.creator ?? '',
    jurisdiction: jurisdiction?.name ?? '',
    active: active ? 'Active' : 'Not active',
    educationLevels: (educationLevels ?? [])
      .map(({ name }) => name)
      .sort((a, b) => rankOf(a) - rankOf(b))
      .map(builtInName)
      .join(','),
  }
}

/** Kindergarten first, grades without a number last. */
const rankOf = (grade: string) => (grade === 'K' ? -1 : Number.parseInt(grade, 10) || Number.MAX_SAFE_INTEGER)
