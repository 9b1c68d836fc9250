import { TRANSLATED_LOCALES, type TranslatedLocale } from './locales.ts'
import type { Lang } from './root.ts'

const allBut = (...translated: TranslatedLocale[]) =>
  TRANSLATED_LOCALES.filter((locale) => !translated.includes(locale))

/** Areas that stay US English in some locales, even where another area's translation has the same wording. */
const ENGLISH_AREAS: Partial<Record<keyof Lang, readonly TranslatedLocale[]>> = {
  badge: ['th', 'ru', 'kk', 'el'],
  comment: ['th', 'ru', 'kk', 'el'],
  course: ['th', 'ru', 'kk', 'el'],
  elementBuilderHeader: ['th'],
  elementCarousel: ['th', 'el'],
  elementEmptyState: ['th', 'el'],
  elementMarketplaceSpotlight: ['th', 'el'],
  elementMultiselect: ['th'],
  elementPropertiesComponents: ['th'],
  feedAttachment: ['th', 'el'],
  libLoader: TRANSLATED_LOCALES,
  mobile: allBut('zh-TW', 'zh-CN', 'nb', 'fi', 'de'),
  notebook: ['th', 'ru', 'kk', 'el', 'ar'],
  pack: ['vi', 'th', 'ru', 'kk', 'ja', 'el', 'ar'],
  resourceAttachment: ['th'],
  retire: allBut('zh-TW', 'zh-CN', 'nb', 'fi', 'de'),
}

/** Texts that are the same in every locale: some are stored as data, some separate what screens join, some are labels that stay English. */
const FIXED_TEXTS = [
  'activitylib.separators.optionList',
  'assessmentAnswerOption.feedback',
  'assessmentQuestionMatchList.options.separator',
  'assessmentQuestionSort.containerName',
  'badge.badgePanel.title',
  'bank.clearSearch',
  'core.activity.options.separator',
  'elementBuilderHeader.rename',
  'feedAttachment.assignmentPreview.modalTitle',
  'learnerNavigation.grid.number',
  'lessonBuilder.layouts',
  'pollingCard.pollFetchError',
]

/** Whether the text or subtree at a dotted path is translated into a locale at all. */
export function isTranslatedInto(locale: TranslatedLocale, path: string): boolean {
  const area = path.split('.', 1)[0] as keyof Lang
  return !ENGLISH_AREAS[area]?.includes(locale) && !FIXED_TEXTS.includes(path)
}
