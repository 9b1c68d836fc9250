import activity from './en-US/activity.json'
import activityBuilder from './en-US/activityBuilder.json'
import activitylib from './en-US/activitylib.json'
import adminConfig from './en-US/adminConfig.json'
import assessment from './en-US/assessment.json'
import assessmentAnswerOption from './en-US/assessmentAnswerOption.json'
import assessmentBuilder from './en-US/assessmentBuilder.json'
import assessmentDeliverySettings from './en-US/assessmentDeliverySettings.json'
import assessmentImport from './en-US/assessmentImport.json'
import assessmentlearner from './en-US/assessmentlearner.json'
import assessmentPassage from './en-US/assessmentPassage.json'
import assessmentPlayer from './en-US/assessmentPlayer.json'
import assessmentPresenter from './en-US/assessmentPresenter.json'
import assessmentPrint from './en-US/assessmentPrint.json'
import assessmentQuestion from './en-US/assessmentQuestion.json'
import assessmentQuestionChoiceMatrix from './en-US/assessmentQuestionChoiceMatrix.json'
import assessmentQuestionCreative from './en-US/assessmentQuestionCreative.json'
import assessmentQuestionEssay from './en-US/assessmentQuestionEssay.json'
import assessmentQuestionFillBlank from './en-US/assessmentQuestionFillBlank.json'
import assessmentQuestionHeader from './en-US/assessmentQuestionHeader.json'
import assessmentQuestionInstructions from './en-US/assessmentQuestionInstructions.json'
import assessmentQuestionLabelImage from './en-US/assessmentQuestionLabelImage.json'
import assessmentQuestionMatchList from './en-US/assessmentQuestionMatchList.json'
import assessmentQuestionMath from './en-US/assessmentQuestionMath.json'
import assessmentQuestionMeta from './en-US/assessmentQuestionMeta.json'
import assessmentQuestionMultipleChoice from './en-US/assessmentQuestionMultipleChoice.json'
import assessmentQuestionScale from './en-US/assessmentQuestionScale.json'
import assessmentQuestionShortAnswer from './en-US/assessmentQuestionShortAnswer.json'
import assessmentQuestionSort from './en-US/assessmentQuestionSort.json'
import assessmentQuestionTrueFalse from './en-US/assessmentQuestionTrueFalse.json'
import assessmentSeedFactory from './en-US/assessmentSeedFactory.json'
import assignment from './en-US/assignment.json'
import badge from './en-US/badge.json'
import bank from './en-US/bank.json'
import builder from './en-US/builder.json'
import card from './en-US/card.json'
import cardTools from './en-US/cardTools.json'
import classTexts from './en-US/class.json'
import classSession from './en-US/classSession.json'
import collab from './en-US/collab.json'
import comment from './en-US/comment.json'
import config from './en-US/config.json'
import core from './en-US/core.json'
import course from './en-US/course.json'
import download from './en-US/download.json'
import drive from './en-US/drive.json'
import elementAccordion from './en-US/elementAccordion.json'
import elementBuilderHeader from './en-US/elementBuilderHeader.json'
import elementCarousel from './en-US/elementCarousel.json'
import elementCheckbox from './en-US/elementCheckbox.json'
import elementCombobox from './en-US/elementCombobox.json'
import elementDropdownList from './en-US/elementDropdownList.json'
import elementEditor from './en-US/elementEditor.json'
import elementEmptyState from './en-US/elementEmptyState.json'
import elementExpandablePanel from './en-US/elementExpandablePanel.json'
import elementForm from './en-US/elementForm.json'
import elementFormulaEditor from './en-US/elementFormulaEditor.json'
import elementImageLoaderPlus from './en-US/elementImageLoaderPlus.json'
import elementMarketplaceItem from './en-US/elementMarketplaceItem.json'
import elementMarketplaceSpotlight from './en-US/elementMarketplaceSpotlight.json'
import elementModal from './en-US/elementModal.json'
import elementMultiselect from './en-US/elementMultiselect.json'
import elementOpenClass from './en-US/elementOpenClass.json'
import elementProfile from './en-US/elementProfile.json'
import elementPropertiesComponents from './en-US/elementPropertiesComponents.json'
import elementQrcode from './en-US/elementQrcode.json'
import elementQuickFeatures from './en-US/elementQuickFeatures.json'
import elementStandards from './en-US/elementStandards.json'
import elementStateMessage from './en-US/elementStateMessage.json'
import feedAttachment from './en-US/feedAttachment.json'
import feedComment from './en-US/feedComment.json'
import feedPost from './en-US/feedPost.json'
import feedSchema from './en-US/feedSchema.json'
import google from './en-US/google.json'
import homepage from './en-US/homepage.json'
import learner from './en-US/learner.json'
import learnerFooter from './en-US/learnerFooter.json'
import learnerHeader from './en-US/learnerHeader.json'
import learnerNavigation from './en-US/learnerNavigation.json'
import learnerSummary from './en-US/learnerSummary.json'
import lesson from './en-US/lesson.json'
import lessonBuilder from './en-US/lessonBuilder.json'
import lessonLearnerToolbar from './en-US/lessonLearnerToolbar.json'
import lessonPresenter from './en-US/lessonPresenter.json'
import lessonQuickPoll from './en-US/lessonQuickPoll.json'
import lessonTools from './en-US/lessonTools.json'
import libLoader from './en-US/libLoader.json'
import login from './en-US/login.json'
import mobile from './en-US/mobile.json'
import names from './en-US/names.json'
import notebook from './en-US/notebook.json'
import ovdesktop from './en-US/ovdesktop.json'
import pack from './en-US/pack.json'
import planner from './en-US/planner.json'
import pollingCard from './en-US/pollingCard.json'
import powerpoint from './en-US/powerpoint.json'
import presenter from './en-US/presenter.json'
import previewComment from './en-US/previewComment.json'
import productPage from './en-US/productPage.json'
import publicProfile from './en-US/publicProfile.json'
import registration from './en-US/registration.json'
import report from './en-US/report.json'
import resourceAttachment from './en-US/resourceAttachment.json'
import resources from './en-US/resources.json'
import retire from './en-US/retire.json'
import rubric from './en-US/rubric.json'
import security from './en-US/security.json'
import server from './en-US/server.json'
import standards from './en-US/standards.json'
import storefront from './en-US/storefront.json'
import tenantAdmin from './en-US/tenantAdmin.json'
import tools from './en-US/tools.json'
import tws from './en-US/tws.json'
import user from './en-US/user.json'
import userProfile from './en-US/userProfile.json'

/** The US English texts of every area: what other locales override. */
export const root = {
  activity,
  activityBuilder,
  activitylib,
  adminConfig,
  assessment,
  assessmentAnswerOption,
  assessmentBuilder,
  assessmentDeliverySettings,
  assessmentImport,
  assessmentlearner,
  assessmentPassage,
  assessmentPlayer,
  assessmentPresenter,
  assessmentPrint,
  assessmentQuestion,
  assessmentQuestionChoiceMatrix,
  assessmentQuestionCreative,
  assessmentQuestionEssay,
  assessmentQuestionFillBlank,
  assessmentQuestionHeader,
  assessmentQuestionInstructions,
  assessmentQuestionLabelImage,
  assessmentQuestionMatchList,
  assessmentQuestionMath,
  assessmentQuestionMeta,
  assessmentQuestionMultipleChoice,
  assessmentQuestionScale,
  assessmentQuestionShortAnswer,
  assessmentQuestionSort,
  assessmentQuestionTrueFalse,
  assessmentSeedFactory,
  assignment,
  badge,
  bank,
  builder,
  card,
  cardTools,
  class: classTexts,
  classSession,
  collab,
  comment,
  config,
  core,
  course,
  download,
  drive,
  elementAccordion,
  elementBuilderHeader,
  elementCarousel,
  elementCheckbox,
  elementCombobox,
  elementDropdownList,
  elementEditor,
  elementEmptyState,
  elementExpandablePanel,
  elementForm,
  elementFormulaEditor,
  elementImageLoaderPlus,
  elementMarketplaceItem,
  elementMarketplaceSpotlight,
  elementModal,
  elementMultiselect,
  elementOpenClass,
  elementProfile,
  elementPropertiesComponents,
  elementQrcode,
  elementQuickFeatures,
  elementStandards,
  elementStateMessage,
  feedAttachment,
  feedComment,
  feedPost,
  feedSchema,
  google,
  homepage,
  learner,
  learnerFooter,
  learnerHeader,
  learnerNavigation,
  learnerSummary,
  lesson,
  lessonBuilder,
  lessonLearnerToolbar,
  lessonPresenter,
  lessonQuickPoll,
  lessonTools,
  libLoader,
  login,
  mobile,
  names,
  notebook,
  ovdesktop,
  pack,
  planner,
  pollingCard,
  powerpoint,
  presenter,
  previewComment,
  productPage,
  publicProfile,
  registration,
  report,
  resourceAttachment,
  resources,
  retire,
  rubric,
  security,
  server,
  standards,
  storefront,
  tenantAdmin,
  tools,
  tws,
  user,
  userProfile,
}

export type Lang = typeof root
