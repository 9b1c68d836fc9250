/*
 * Builds the table of US English texts, one member per area, from the JSON files in en-US, and
 * gives it a compile-time shape. The imports bring in types only and vanish when compiled, so they
 * load nothing; the texts themselves come in through the glob below the type. The area name ties
 * the two halves together: it is the file name without .json, the key in Lang and the first part
 * of the dotted paths in slots.ts. readLater puts off parsing an area until it is first read and
 * then keeps the result, so whoever imports root shares the same parsed objects.
 */
import type activity from './en-US/activity.json'
import type activityBuilder from './en-US/activityBuilder.json'
import type activitylib from './en-US/activitylib.json'
import type adminConfig from './en-US/adminConfig.json'
import type assessment from './en-US/assessment.json'
import type assessmentAnswerOption from './en-US/assessmentAnswerOption.json'
import type assessmentBuilder from './en-US/assessmentBuilder.json'
import type assessmentDeliverySettings from './en-US/assessmentDeliverySettings.json'
import type assessmentImport from './en-US/assessmentImport.json'
import type assessmentlearner from './en-US/assessmentlearner.json'
import type assessmentPassage from './en-US/assessmentPassage.json'
import type assessmentPlayer from './en-US/assessmentPlayer.json'
import type assessmentPresenter from './en-US/assessmentPresenter.json'
import type assessmentPrint from './en-US/assessmentPrint.json'
import type assessmentQuestion from './en-US/assessmentQuestion.json'
import type assessmentQuestionChoiceMatrix from './en-US/assessmentQuestionChoiceMatrix.json'
import type assessmentQuestionCreative from './en-US/assessmentQuestionCreative.json'
import type assessmentQuestionEssay from './en-US/assessmentQuestionEssay.json'
import type assessmentQuestionFillBlank from './en-US/assessmentQuestionFillBlank.json'
import type assessmentQuestionHeader from './en-US/assessmentQuestionHeader.json'
import type assessmentQuestionInstructions from './en-US/assessmentQuestionInstructions.json'
import type assessmentQuestionLabelImage from './en-US/assessmentQuestionLabelImage.json'
import type assessmentQuestionMatchList from './en-US/assessmentQuestionMatchList.json'
import type assessmentQuestionMath from './en-US/assessmentQuestionMath.json'
import type assessmentQuestionMeta from './en-US/assessmentQuestionMeta.json'
import type assessmentQuestionMultipleChoice from './en-US/assessmentQuestionMultipleChoice.json'
import type assessmentQuestionScale from './en-US/assessmentQuestionScale.json'
import type assessmentQuestionShortAnswer from './en-US/assessmentQuestionShortAnswer.json'
import type assessmentQuestionSort from './en-US/assessmentQuestionSort.json'
import type assessmentQuestionTrueFalse from './en-US/assessmentQuestionTrueFalse.json'
import type assessmentSeedFactory from './en-US/assessmentSeedFactory.json'
import type assignment from './en-US/assignment.json'
import type badge from './en-US/badge.json'
import type bank from './en-US/bank.json'
import type builder from './en-US/builder.json'
import type card from './en-US/card.json'
import type cardTools from './en-US/cardTools.json'
import type classTexts from './en-US/class.json'
import type classSession from './en-US/classSession.json'
import type collab from './en-US/collab.json'
import type comment from './en-US/comment.json'
import type config from './en-US/config.json'
import type core from './en-US/core.json'
import type course from './en-US/course.json'
import type download from './en-US/download.json'
import type drive from './en-US/drive.json'
import type elementAccordion from './en-US/elementAccordion.json'
import type elementBuilderHeader from './en-US/elementBuilderHeader.json'
import type elementCarousel from './en-US/elementCarousel.json'
import type elementCheckbox from './en-US/elementCheckbox.json'
import type elementCombobox from './en-US/elementCombobox.json'
import type elementDropdownList from './en-US/elementDropdownList.json'
import type elementEditor from './en-US/elementEditor.json'
import type elementEmptyState from './en-US/elementEmptyState.json'
import type elementExpandablePanel from './en-US/elementExpandablePanel.json'
import type elementForm from './en-US/elementForm.json'
import type elementFormulaEditor from './en-US/elementFormulaEditor.json'
import type elementImageLoaderPlus from './en-US/elementImageLoaderPlus.json'
import type elementMarketplaceItem from './en-US/elementMarketplaceItem.json'
import type elementMarketplaceSpotlight from './en-US/elementMarketplaceSpotlight.json'
import type elementModal from './en-US/elementModal.json'
import type elementMultiselect from './en-US/elementMultiselect.json'
import type elementOpenClass from './en-US/elementOpenClass.json'
import type elementProfile from './en-US/elementProfile.json'
import type elementPropertiesComponents from './en-US/elementPropertiesComponents.json'
import type elementQrcode from './en-US/elementQrcode.json'
import type elementQuickFeatures from './en-US/elementQuickFeatures.json'
import type elementStandards from './en-US/elementStandards.json'
import type elementStateMessage from './en-US/elementStateMessage.json'
import type feedAttachment from './en-US/feedAttachment.json'
import type feedComment from './en-US/feedComment.json'
import type feedPost from './en-US/feedPost.json'
import type feedSchema from './en-US/feedSchema.json'
import type google from './en-US/google.json'
import type homepage from './en-US/homepage.json'
import type learner from './en-US/learner.json'
import type learnerFooter from './en-US/learnerFooter.json'
import type learnerHeader from './en-US/learnerHeader.json'
import type learnerNavigation from './en-US/learnerNavigation.json'
import type learnerSummary from './en-US/learnerSummary.json'
import type lesson from './en-US/lesson.json'
import type lessonBuilder from './en-US/lessonBuilder.json'
import type lessonLearnerToolbar from './en-US/lessonLearnerToolbar.json'
import type lessonPresenter from './en-US/lessonPresenter.json'
import type lessonQuickPoll from './en-US/lessonQuickPoll.json'
import type lessonTools from './en-US/lessonTools.json'
import type libLoader from './en-US/libLoader.json'
import type login from './en-US/login.json'
import type mobile from './en-US/mobile.json'
import type names from './en-US/names.json'
import type notebook from './en-US/notebook.json'
import type ovdesktop from './en-US/ovdesktop.json'
import type pack from './en-US/pack.json'
import type planner from './en-US/planner.json'
import type pollingCard from './en-US/pollingCard.json'
import type powerpoint from './en-US/powerpoint.json'
import type presenter from './en-US/presenter.json'
import type previewComment from './en-US/previewComment.json'
import type productPage from './en-US/productPage.json'
import type publicProfile from './en-US/publicProfile.json'
import type registration from './en-US/registration.json'
import type report from './en-US/report.json'
import type resourceAttachment from './en-US/resourceAttachment.json'
import type resources from './en-US/resources.json'
import type retire from './en-US/retire.json'
import type rubric from './en-US/rubric.json'
import type security from './en-US/security.json'
import type server from './en-US/server.json'
import type standards from './en-US/standards.json'
import type storefront from './en-US/storefront.json'
import type tenantAdmin from './en-US/tenantAdmin.json'
import type tools from './en-US/tools.json'
import type tws from './en-US/tws.json'
import type user from './en-US/user.json'
import type userProfile from './en-US/userProfile.json'
import { readLater } from './readLater.ts'

/** The English texts by area, which the other languages override. */
export type Lang = {
  /**
   * The shape of an area is inferred from its JSON file, so a text added to activity.json shows up
   * in this type without an edit here. The compiler does not compare these keys with the files
   * that the glob finds, because the makers given to readLater return unknown. Key and file name
   * have to be kept the same by hand.
   */
  activity: typeof activity
  activityBuilder: typeof activityBuilder
  /**
   * Upper and lower case count in these keys, since the run-time name is cut from the file path:
   * activitylib and assessmentlearner are written with a small l, as their files are.
   */
  activitylib: typeof activitylib
  adminConfig: typeof adminConfig
  assessment: typeof assessment
  assessmentAnswerOption: typeof assessmentAnswerOption
  assessmentBuilder: typeof assessmentBuilder
  assessmentDeliverySettings: typeof assessmentDeliverySettings
  assessmentImport: typeof assessmentImport
  assessmentlearner: typeof assessmentlearner
  assessmentPassage: typeof assessmentPassage
  assessmentPlayer: typeof assessmentPlayer
  assessmentPresenter: typeof assessmentPresenter
  assessmentPrint: typeof assessmentPrint
  assessmentQuestion: typeof assessmentQuestion
  assessmentQuestionChoiceMatrix: typeof assessmentQuestionChoiceMatrix
  assessmentQuestionCreative: typeof assessmentQuestionCreative
  assessmentQuestionEssay: typeof assessmentQuestionEssay
  /**
   * Holds punctuation as well as words: the tests expect blankPromptListStyleSeparator to be '。'
   * in Japanese and '.' in German.
   */
  assessmentQuestionFillBlank: typeof assessmentQuestionFillBlank
  assessmentQuestionHeader: typeof assessmentQuestionHeader
  assessmentQuestionInstructions: typeof assessmentQuestionInstructions
  assessmentQuestionLabelImage: typeof assessmentQuestionLabelImage
  /**
   * The alphabets under options are single texts with a space between the letters, and a locale
   * can have its own: Swedish goes on after z with å ä ö. The separator beside them is listed in
   * FIXED_TEXTS and is not translated.
   */
  assessmentQuestionMatchList: typeof assessmentQuestionMatchList
  assessmentQuestionMath: typeof assessmentQuestionMath
  assessmentQuestionMeta: typeof assessmentQuestionMeta
  assessmentQuestionMultipleChoice: typeof assessmentQuestionMultipleChoice
  assessmentQuestionScale: typeof assessmentQuestionScale
  assessmentQuestionShortAnswer: typeof assessmentQuestionShortAnswer
  /**
   * FIXED_TEXTS names the subtree containerName as a whole, so the texts below it stay English
   * too: containerName.a is 'A' even in Arabic.
   */
  assessmentQuestionSort: typeof assessmentQuestionSort
  assessmentQuestionTrueFalse: typeof assessmentQuestionTrueFalse
  assessmentSeedFactory: typeof assessmentSeedFactory
  assignment: typeof assignment
  /**
   * isTranslatedInto refuses this area for th, ru, kk and el, so loadLocaleBundles leaves it out
   * of their second bundle and the root's texts are the ones that remain. For the other translated
   * locales the area is let through, but badgePanel.title is held back by FIXED_TEXTS.
   */
  badge: typeof badge
  bank: typeof bank
  builder: typeof builder
  card: typeof card
  cardTools: typeof cardTools
  /**
   * The key has to be class because the file is class.json. A reserved word may be a property name
   * but not the name of an import, which is why the import alone is called classTexts.
   */
  class: typeof classTexts
  classSession: typeof classSession
  collab: typeof collab
  comment: typeof comment
  config: typeof config
  core: typeof core
  course: typeof course
  download: typeof download
  drive: typeof drive
  elementAccordion: typeof elementAccordion
  /**
   * Two rules of slots.ts meet here: the whole area stays English in Thai, and its rename text
   * stays English in the other locales as well.
   */
  elementBuilderHeader: typeof elementBuilderHeader
  /**
   * Even a joining sign can differ by locale: headerSummaryOf is '-' in Turkish and '/' in
   * Finnish, while Thai and Greek keep the whole area in English.
   */
  elementCarousel: typeof elementCarousel
  elementCheckbox: typeof elementCheckbox
  elementCombobox: typeof elementCombobox
  elementDropdownList: typeof elementDropdownList
  elementEditor: typeof elementEditor
  elementEmptyState: typeof elementEmptyState
  elementExpandablePanel: typeof elementExpandablePanel
  elementForm: typeof elementForm
  elementFormulaEditor: typeof elementFormulaEditor
  elementImageLoaderPlus: typeof elementImageLoaderPlus
  elementMarketplaceItem: typeof elementMarketplaceItem
  elementMarketplaceSpotlight: typeof elementMarketplaceSpotlight
  elementModal: typeof elementModal
  elementMultiselect: typeof elementMultiselect
  elementOpenClass: typeof elementOpenClass
  elementProfile: typeof elementProfile
  elementPropertiesComponents: typeof elementPropertiesComponents
  elementQrcode: typeof elementQrcode
  /**
   * An English text in a translation need not come from a rule in slots.ts: this area is not
   * listed there, yet the tests expect 'Instant Whiteboard' for instantWhiteboard in Greek.
   */
  elementQuickFeatures: typeof elementQuickFeatures
  elementStandards: typeof elementStandards
  elementStateMessage: typeof elementStateMessage
  feedAttachment: typeof feedAttachment
  feedComment: typeof feedComment
  feedPost: typeof feedPost
  feedSchema: typeof feedSchema
  google: typeof google
  homepage: typeof homepage
  learner: typeof learner
  learnerFooter: typeof learnerFooter
  learnerHeader: typeof learnerHeader
  learnerNavigation: typeof learnerNavigation
  learnerSummary: typeof learnerSummary
  lesson: typeof lesson
  lessonBuilder: typeof lessonBuilder
  lessonLearnerToolbar: typeof lessonLearnerToolbar
  lessonPresenter: typeof lessonPresenter
  /**
   * Its lessonQuickPollPanel has a twin in lessonPresenter. The tests require the two to be equal
   * in each translated locale, so a change to one has to be made in the other.
   */
  lessonQuickPoll: typeof lessonQuickPoll
  lessonTools: typeof lessonTools
  /**
   * slots.ts sets the full list of translated locales against this area, so none of them gets it
   * in its second bundle; French shows 'Please wait. Loading Orvanta...'. The British texts are
   * loaded without asking isTranslatedInto, so that rule does not bind them.
   */
  libLoader: typeof libLoader
  login: typeof login
  /**
   * For this area and for retire, allBut turns five exceptions into a list of the other 22 of the
   * 27 translated locales. Both are therefore translated for zh-TW, zh-CN, nb, fi and de alone.
   */
  mobile: typeof mobile
  names: typeof names
  notebook: typeof notebook
  ovdesktop: typeof ovdesktop
  pack: typeof pack
  planner: typeof planner
  /**
   * pollFetchError is a fixed text. The test for German compares it with the value in root rather
   * than with a copy, so the English can be reworded without touching that test.
   */
  pollingCard: typeof pollingCard
  powerpoint: typeof powerpoint
  presenter: typeof presenter
  previewComment: typeof previewComment
  productPage: typeof productPage
  publicProfile: typeof publicProfile
  registration: typeof registration
  report: typeof report
  resourceAttachment: typeof resourceAttachment
  resources: typeof resources
  retire: typeof retire
  rubric: typeof rubric
  security: typeof security
  server: typeof server
  standards: typeof standards
  storefront: typeof storefront
  tenantAdmin: typeof tenantAdmin
  tools: typeof tools
  tws: typeof tws
  user: typeof user
  /**
   * A new area needs its JSON file, an import above and a key here. The file alone is enough for
   * it to appear in root at run time, but without the key ENGLISH_AREAS cannot name it. After a
   * renaming the compiler points out old names in ENGLISH_AREAS, whereas the paths in FIXED_TEXTS
   * are plain strings that would silently stop matching.
   */
  userProfile: typeof userProfile
}

/**
 * Vite replaces this call when it builds, so the pattern and options must be literals. Being eager
 * and raw, it gives a plain map from path to unparsed text, which lets root be used without
 * awaiting each area. Below, './en-US/activity.json' loses 8 characters in front and 5 behind and
 * becomes 'activity'. Object.keys(root) lists the areas without parsing any, and loadLocaleBundles
 * relies on that to filter them cheaply. Malformed JSON throws when its area is first read, not on
 * import, and throws again on the next read because no value was stored.
 */
const files = import.meta.glob<string>('./en-US/*.json', { query: '?raw', import: 'default', eager: true })

/** The US English texts of every area. */
export const root = readLater<Lang>(
  Object.entries(files).map(([path, text]) => [path.slice('./en-US/'.length, -'.json'.length), () => JSON.parse(text)]),
)
