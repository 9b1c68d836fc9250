/*
 * Defines the previews of the kinds that are shown in tabs. Each export is a description given to
 * `tabbedPreview`: which tabs there are, how a title gets its number, how the item is adapted
 * first and what else is passed to the tabs. The tab views are made once at module level, most of
 * them as thin wrappers around a description, a picture or a component. Larger views from other
 * areas are imported only when their tab is first shown.
 */
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { ItemService } from '../services/ItemService.ts'
import { ConvertedPageViewer } from './ConvertedPageViewer.tsx'
import { descriptionTab } from './descriptionTab.tsx'
import { LessonCardPlayer, type PreviewedLesson } from './LessonCardPlayer.tsx'
import { AssignmentResourcesTab, SharedCategoryUsersTab } from './listPreviews.tsx'
import { scriboraPicture, smartNotebookPicture } from './mediaAddresses.ts'
import { pictureView } from './mediaPreviews.tsx'
import type { PreviewItem, PreviewProps } from './PreviewItem.ts'
import { previewParts } from './previewParts.ts'
import { tabbedPreview } from './tabbedPreview.tsx'
import { tabOnDemand, viewOf } from './viewOf.tsx'

/**
 * An assessment may come with its sections or with the number alone, so both are optional.
 */
interface WithQuestions extends PreviewItem {
  assessmentSections?: { activities?: unknown[] }[]
  activityCount?: number
}

/**
 * The two lesson tabs share this import; the module is loaded once, however often it is asked for.
 */
const loadLessonTexts = () => import('#builder/older/lessonTextViews.tsx')

const DescriptionTab = descriptionTab()
const LessonDescriptionTab = tabOnDemand(async () => (await loadLessonTexts()).LessonDescriptionView)
const LessonNotesTab = tabOnDemand(async () => (await loadLessonTexts()).LessonNotesView)
const QuestionsTab = tabOnDemand(
  async () => (await import('#question-types/registry/AssessmentQuestionsTab.tsx')).AssessmentQuestionsTab,
)
// Older assessments were stored with this word in the place of no description.
const AssessmentDescriptionTab = descriptionTab(({ description }) => description !== 'null' && description)
const UntrimmedDescriptionTab = descriptionTab(({ description }) => description)
/**
 * The markup is parsed because `<p> </p>` is not an empty string and yet has nothing to read. A
 * picture or a table counts even without text. What is returned is the original string, not a
 * trimmed one.
 */
const AssignmentInstructionsTab = descriptionTab<PreviewItem & { instructions?: string }>(({ instructions }) => {
  const holder = parseHtml(instructions ?? '')
  return Boolean(holder.textContent?.trim() || holder.querySelector('img, table')) && instructions
}, 'instructions')
const ActivityThumbnailTab = viewOf(({ itemData: activity }: PreviewProps) => (
  <div className="ov-preview-activity">
    <Bundle load={previewParts.activityThumbnail} props={{ activity }} />
  </div>
))
/**
 * Without the check, missing data would become the address `undefined` as text.
 */
const BadgeImageTab = pictureView(({ badgeImageData }) => (badgeImageData ? String(badgeImageData) : undefined))
const ScriboraThumbnailTab = pictureView(scriboraPicture)
const SmartNotebookThumbnailTab = pictureView(smartNotebookPicture)

export const DriveFlipchartPreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.flipchartCardsLbl, content: ConvertedPageViewer },
    { name: texts.lessonDescriptionLbl, content: DescriptionTab },
  ],
})

export const DriveScriboraPreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.scriboraLbl, content: ScriboraThumbnailTab },
    { name: texts.scriboraDescriptionLbl, content: DescriptionTab },
  ],
})

export const DriveSmartNotebookPreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.smartNotebookLbl, content: SmartNotebookThumbnailTab },
    { name: texts.smartNotebookDescriptionLbl, content: DescriptionTab },
  ],
})

/**
 * Segments are left out of the number, so five cards with one segment among them count as 4.
 * `undefined` leaves a student's title without a number. The adapting method is passed on its own
 * and cannot rely on `this`.
 */
export const DriveLessonPreview = tabbedPreview<PreviewedLesson>({
  tabs: (texts) => [
    {
      name: texts.lessonCardsLbl,
      content: LessonCardPlayer,
      // A handout has fewer cards, and tells their number itself.
      count: ({ cards = [] }) =>
        UserContext.isStudent() ? undefined : cards.filter(({ type }) => type !== CARD_TYPE.SEGMENT).length,
    },
    { name: texts.lessonDescriptionLbl, content: LessonDescriptionTab },
    { name: texts.lessonNotesLbl, content: LessonNotesTab },
  ],
  adapt: ItemService.updateExternalLessonComponents,
  // The card that the caller asks for wins over the item's own, even if it is 0, as `??` passes
  // over only null and undefined.
  passOn: ({ initialCardNumber }, cardNumber?: number) => [cardNumber ?? initialCardNumber],
})

export const DriveLearningActivityPreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.ActivityLbl, content: ActivityThumbnailTab },
    { name: texts.activityDescriptionLbl, content: DescriptionTab },
  ],
})

/**
 * Sections with 3 and 1 activities give 4. An empty list of sections gives 0 and does not fall
 * back to `activityCount`, which is used only when there is no list. A full preview opens on the
 * questions.
 */
export const DriveAssessmentPreview = tabbedPreview<WithQuestions>({
  tabs: (texts) => [
    { name: texts.assessmentDescriptionLbl, content: AssessmentDescriptionTab },
    {
      name: texts.assessmentQuestionsLbl,
      content: QuestionsTab,
      // The drive's details tell only their number.
      count: ({ assessmentSections, activityCount = 0 }) =>
        assessmentSections?.reduce((sum, { activities = [] }) => sum + activities.length, 0) ?? activityCount,
    },
  ],
  fullTab: 1,
  adapt: ItemService.updateExternalAssessmentAssets,
  // The second argument of `load` is skipped. Without metadata the tabs still get two values, both
  // undefined.
  passOn: (_, __?: unknown, metadata?: { sourceType?: string; repoId?: string }) => [
    metadata?.sourceType,
    metadata?.repoId,
  ],
})

/**
 * Only `activityCount` is known here. While it is missing, the title stays without a number, where
 * an assessment would show 0.
 */
export const DriveItemBankPreview = tabbedPreview<WithQuestions>({
  tabs: (texts) => [
    { name: texts.itemBankDescriptionLbl, content: UntrimmedDescriptionTab },
    { name: texts.assessmentQuestionsLbl, content: QuestionsTab, count: ({ activityCount }) => activityCount },
  ],
  fullTab: 1,
})

export const DriveAssignmentPreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.assignmentDescriptionLbl, content: DescriptionTab },
    { name: texts.assignmentInstructionsLbl, content: AssignmentInstructionsTab },
    { name: texts.assignmentResourcesLbl, content: viewOf(AssignmentResourcesTab) },
  ],
})

/**
 * The same picture serves as the first tab and, for `contentOnly`, as the whole preview.
 */
export const DriveBadgePreview = tabbedPreview({
  tabs: (texts) => [
    { name: texts.badgeLbl, content: BadgeImageTab },
    { name: texts.badgeDescriptionLbl, content: UntrimmedDescriptionTab },
  ],
  content: BadgeImageTab,
})

export const DriveSharedCategoryPreview = tabbedPreview({
  tabs: (texts) => [{ name: texts.microCommunityUsersLbl, content: viewOf(SharedCategoryUsersTab) }],
  waitsOnSmallScreens: true,
})
