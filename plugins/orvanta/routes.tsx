/*
 * Lists the pages of the application with their addresses and draws the one that matches. Pages
 * are imported lazily, so that a visitor loads the code of the page opened and not of all. The
 * helpers open and signedIn turn a key of ROUTES into an entry, the latter adding the demand for a
 * sign-in. Pages builds the list once, when it is first rendered, as the titles are taken from the
 * language texts at that moment. Page components used at several addresses are made once, outside
 * the list.
 */
import { type ComponentType, useState } from 'react'
import { builderRoute } from '#assignments/frame/builderRoute.tsx'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppRoutes, type RouteEntry, type RouteOptions, type RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { prefetch } from '#foundation/routing/Bundle.tsx'
import { OVRouter } from '#foundation/routing/OVRouter.tsx'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LegacyPage } from '#frame/LegacyPage.tsx'
import { framed, lazyPage } from '#frame/lazyPage.tsx'

/**
 * Named because both the early fetch and the lazy page use it. The module system loads a module
 * only once, so the page finds what the fetch has begun.
 */
const loadHomepage = () => import('#marketplace/home/Homepage.tsx')
// It then stands at once when the boot is done, without a loading screen of its own.
if (AppRouter.route === '') prefetch(loadHomepage)

/**
 * The module exports the presenter by name, while a lazy page is given a module with a default
 * export, so it is wrapped as one. The presenter, the instant whiteboard and the offline presenter
 * share this loader.
 */
const loadPresenter = async () => ({ default: (await import('#presenter/page/LessonPageEntry.tsx')).LessonPresenter })
/**
 * Serves both the class session, which is open to everybody, and the self-paced homework, which
 * needs a sign-in. The latter route passes selfPaced in its config to tell them apart.
 */
const LearnerClassPage = lazyPage(() => import('#classes/learner/page/LearnerClassPage.tsx'))
/**
 * Shared by the planner, the stage test and the offline builder. Each wraps it in a lazy page of
 * its own, but the module is the same.
 */
const loadBuilder = () => import('#builder/page/LessonBuilderPage.tsx')
/**
 * Goes to LegacyPage as a bare loader and not through lazyPage, like loadSetup and loadDrive
 * below.
 */
const loadClasses = () => import('#classes/class-page/shell/ClassPage.tsx')
/**
 * Used at three addresses: two need a sign-in, and the whiteboard one is open and marked as a
 * local app.
 */
const AssessmentPresenterPage = lazyPage(() => import('#question-types/delivery/AssessmentPresenter.tsx'))
/**
 * Reached with a sign-in through PRINT_ASSESSMENT and without one at /assessment-print.
 */
const AssessmentPrintPage = lazyPage(() => import('#question-types/print/AssessmentPrintPage.tsx'))
/**
 * Two open routes share it, the ordinary player and the stand-alone one.
 */
const ActivityPlayerPage = lazyPage(() => import('#activities/player/ActivityPlayerPage.tsx'))
/**
 * Picks one of two named exports of the same module and hands it on as the default. The name is
 * limited to these two, so a misspelt one fails to compile.
 */
const activityTestPage = (name: 'ActivityTestPlayerPage' | 'ActivityPlaygroundPage') =>
  lazyPage(async () => ({ default: (await import('#activities/player/testPages.tsx'))[name] }))
/**
 * The older and the newer key of the viewer lead to the same page.
 */
const LessonViewerPage = lazyPage(() => import('#classes/feed/viewer/LessonViewerPage.tsx'))
const loadSetup = () => import('#accounts/setup/page/TenantSetupPage.tsx')
const loadDrive = () => import('#drive/page/DrivePage.ts')

/**
 * Made here and not inside Home: a component created while rendering would be a new type each
 * time, and React would mount the page afresh.
 */
const Homepage = framed(lazyPage(loadHomepage))
/** The home page is the teachers'. Students who open the school's bare address, or press the logo, want their classes. */
const Home = (props: RouteProps) =>
  UserStore.isStudent() ? <Redirect to={`/${ROUTES.CLASS_PAGE}`} /> : <Homepage {...props} />

/**
 * Both desktop download keys show this page.
 */
const DesktopDownload = framed(lazyPage(() => import('#marketplace/downloads/DesktopClientDownload.tsx')))
/**
 * For addresses without a page of their own. It leads to the home address, where Home sends
 * students on to their classes.
 */
const GoHome = () => <Redirect to="/" />

/**
 * Used by a route with a sign-in and by the offline one, which is open and sets isLocalApp in its
 * config.
 */
const AssessmentBuilder = lazyPage(() => import('#assessment/builder/page/BoundAssessmentBuilder.tsx'))

/**
 * Like the assessment builder, it has one route with a sign-in and an open one for local files.
 */
const ActivityBuilder = lazyPage(() => import('#activities/builder/page/ActivityBuilderPage.tsx'))

/**
 * Ordinary and enterprise registration share this page; nothing in their entries differs but the
 * key.
 */
const RegistrationPage = lazyPage(() => import('#accounts/registration/RegistrationPage.tsx'))
/**
 * Teachers' and students' profile addresses both open this editor, with the same title.
 */
const AccountEditor = framed(lazyPage(() => import('#accounts/editor/AccountEditorRoute.tsx')))

/** Every page of the application, in the order in which addresses are matched. `framed(…)` gives one the main header. */
function listRoutes(): RouteEntry[] {
  // These texts are read when the function runs and are not followed afterwards. Calling it before
  // the language is loaded would fix the wrong titles, or fail on a missing group of texts.
  const { home, classes, drive, storefront, product } = lang.tws.header
  // The setup and drive texts are used twice, as the document title and as the second argument of
  // framed.
  const { reports, setup, editProfile } = lang.core.userDropdown
  const { title: session, results } = lang.lessonPresenter.lessonConnectionPanel
  // Names of the kinds of material, used as titles for their builders and players.
  const kinds = lang.drive.details.componentTypes
  // When adding a page, put it before any entry whose address also matches its own. Most entries
  // name a key of ROUTES; the few addresses without one are written out in the shape that open
  // returns, and those that need a sign-in must then set auth themselves.
  return [
    open('HOME', Home, { exact: true, documentTitle: home }),
    open('MARKETPLACE', framed(lazyPage(() => import('#marketplace/storefront/MarketplacePage.tsx'))), {
      documentTitle: storefront,
    }),
    open('PRODUCT', framed(lazyPage(() => import('#marketplace/product/ProductPage.tsx'))), { documentTitle: product }),
    open('OV_DESKTOP', DesktopDownload),
    open('OVD_DOWNLOAD', DesktopDownload),
    open('OV_POWERPOINT', framed(lazyPage(() => import('#marketplace/downloads/PowerPointAddInDownload.tsx')))),
    open('CORVALE_USERS', GoHome),
    open('SKELLAN_APP', GoHome),

    open('LOGIN', framed(lazyPage(() => import('#accounts/sign-in/SignInPage.tsx')))),
    open('FORGOT_PASSWORD', framed(lazyPage(() => import('#accounts/passwords/ForgotPasswordPage.tsx')))),
    open(
      'RESET_PASSWORD',
      lazyPage(() => import('#accounts/passwords/ResetPassword.tsx')),
    ),
    open('REGISTER', RegistrationPage),
    open('ENTERPRISE_REGISTER', RegistrationPage),
    open(
      'REGISTER_SUCCESS_STUDENT',
      lazyPage(() => import('#accounts/registration/StudentSuccessPage.tsx')),
    ),
    open(
      'REGISTER_SUCCESS_TEACHER',
      lazyPage(() => import('#accounts/registration/TeacherSuccessPage.tsx')),
    ),
    open(
      'ACTIVATE_ACCOUNT',
      lazyPage(() => import('#accounts/registration/ActivationPage.tsx')),
    ),
    open(
      'TENANT_SELECT',
      lazyPage(() => import('#accounts/sign-in/tenants/TenantSelectPage.tsx')),
    ),
    open(
      'REFERRER',
      lazyPage(() => import('#accounts/sign-in/ReferrerPage.tsx')),
    ),
    open(
      'SSO',
      lazyPage(() => import('#accounts/sign-in/CleverCallbackPage.tsx')),
    ),
    open(
      'GOOGLE_LANDING',
      lazyPage(
        () => import('#accounts/sign-in/google/GoogleLandingPage.tsx'),
        () => ({}),
      ),
    ),
    open(
      'GOOGLE_BUILDER',
      lazyPage(() => import('#accounts/sign-in/google/GoogleBuilderPage.tsx')),
    ),
    open(
      'GOOGLE_ERROR',
      lazyPage(() => import('#accounts/sign-in/google/GoogleDriveErrorPage.tsx')),
    ),
    signedIn('EDIT_PROFILE', AccountEditor, { documentTitle: editProfile }),
    open('PUBLIC_PROFILE', framed(lazyPage(() => import('#accounts/public-profile/PublicProfilePage.tsx')))),
    signedIn('STUDENT_PROFILE', AccountEditor, { documentTitle: editProfile }),
    signedIn('REPORT_PAGE', framed(lazyPage(() => import('#reports/page/ReportsPage.tsx'))), {
      documentTitle: reports,
    }),
    signedIn(
      'SETUP_PAGE',
      framed(() => <LegacyPage load={loadSetup} />, setup),
      { documentTitle: setup },
    ),

    signedIn(
      'CLASS_PAGE',
      framed(() => <LegacyPage load={loadClasses} />),
      { documentTitle: classes },
    ),
    signedIn(
      'DRIVE_PAGE',
      framed(() => <LegacyPage load={loadDrive} />, drive),
      { documentTitle: drive },
    ),
    ['/home/drive', [() => <Redirect to="/drive" />, true, { auth: true }]],
    ['/section', [({ params: [id = ''] }) => <Redirect to={`/class/tree-s=${id}`} />, true, { auth: true }]],
    signedIn('PLANNER', lazyPage(loadBuilder), { documentTitle: kinds.lesson }),
    signedIn(
      'EDIT_ASSIGNMENT',
      builderRoute(() => import('#assignments/assignments/builder/AssignmentBuilderPage.ts')),
      { documentTitle: kinds.assignment },
    ),
    signedIn(
      'ASSIGNMENT_RESPONSE',
      builderRoute(() => import('#assignments/assignments/builder/ResponsePage.ts')),
      { documentTitle: kinds.assignment },
    ),
    signedIn(
      'SCORE_ASSIGNMENT',
      builderRoute(() => import('#assignments/assignments/scoring/AssignmentScoringPage.tsx')),
      { documentTitle: kinds.assignment },
    ),
    signedIn(
      'RESULT_VIEWER',
      lazyPage(() => import('#question-types/results/ResultsScoringPage.tsx')),
      { documentTitle: results },
    ),
    signedIn(
      'EDIT_RUBRIC',
      lazyPage(() => import('#assignments/rubrics/builder/RubricBuilderPage.tsx')),
      { documentTitle: kinds.rubric },
    ),
    signedIn(
      'PRINT_RUBRIC',
      lazyPage(() => import('#assignments/rubrics/table/RubricPrintPage.tsx')),
    ),
    signedIn(
      'EDIT_BADGE',
      lazyPage(() => import('#assignments/badges/designer/BadgeBuilderPage.tsx')),
      { documentTitle: kinds.behavioral_badge },
    ),
    signedIn(
      'PURCHASE_RECEIPT',
      lazyPage(() => import('#marketplace/orders/PurchaseReceiptPage.tsx')),
    ),

    // The longer path first, as the shorter one matches it too.
    signedIn(
      'INSTANT_WHITEBOARD',
      lazyPage(loadPresenter, () => ({ params: [CONSTANTS.PRESENTER.IWB] })),
    ),
    signedIn('PRESENTER', lazyPage(loadPresenter), { documentTitle: kinds.lesson }),
    signedIn('ASSESSMENT_PRESENTER', AssessmentPresenterPage, { documentTitle: kinds.assessment }),
    ['/assessment-presenter', [AssessmentPresenterPage, true, { auth: true }]],
    [
      '/assessment-preview',
      [lazyPage(() => import('#question-types/player/AssessmentPreview.tsx')), true, { auth: true }],
    ],
    signedIn(
      'POLL_HISTORY_VIEWER',
      lazyPage(() => import('#presenter/polls/results/PollHistoryViewer.tsx')),
    ),
    signedIn(
      'LESSON_PRINTER',
      lazyPage(() => import('#builder/print/LessonPrinterPage.tsx')),
    ),
    signedIn('LESSON_VIEWER', LessonViewerPage),
    signedIn('NEW_LESSON_VIEWER', LessonViewerPage),
    signedIn('NEW_LESSON_STAGE_TEST', lazyPage(loadBuilder)),
    signedIn(
      'CARD_VIEW',
      lazyPage(() => import('#lesson/stage/pages/CardViewPage.tsx')),
    ),
    signedIn(
      'EDIT_NOTEBOOK',
      builderRoute(() => import('#classes/ui-notebook/builder/NotebookBuilderPage.ts')),
      { documentTitle: kinds.notebook },
    ),
    signedIn(
      'EDIT_BANK',
      lazyPage(() => import('#assessment/bank/page/ItemBankBuilderPage.tsx')),
      { documentTitle: lang.bank.pageTitle },
    ),
    signedIn(
      'EDIT_PACK',
      builderRoute(() => import('#assignments/packs/PackBuilderPage.ts')),
      { documentTitle: kinds.learningpack },
    ),
    signedIn(
      'EDIT_COURSE',
      builderRoute(() => import('#assignments/courses/CourseBuilderPage.ts')),
      { documentTitle: kinds.course },
    ),
    signedIn('ASSESSMENT_BUILDER', AssessmentBuilder, { documentTitle: lang.assessmentBuilder.pageTitle }),
    signedIn('PRINT_ASSESSMENT', AssessmentPrintPage),
    signedIn('EDIT_ACTIVITY', ActivityBuilder, { documentTitle: lang.activity.builder.header }),
    signedIn('ACTIVITY_PLAYGROUND', activityTestPage('ActivityPlaygroundPage')),

    // Learners come with a code, not with an account.
    [
      '/roster',
      [lazyPage(() => import('#classes/learner/join/JoinPage.tsx')), true, { documentTitle: lang.learner.join.title }],
    ],
    open('LEARNER_CLASS', LearnerClassPage, { documentTitle: session }),
    open(
      'ASSESSMENT_PLAYER',
      lazyPage(() => import('#question-types/player/AssessmentPlayer.tsx')),
      { documentTitle: kinds.assessment },
    ),
    // Unlike these, homework needs an account, and may be opened again when its sign-in has ended.
    signedIn('SELF_PACED_ASSESSMENT', LearnerClassPage, {
      config: { selfPaced: true },
      documentTitle: kinds.assessment,
    }),
    open('ACTIVITY_PLAYER', ActivityPlayerPage),
    open('ACTIVITY_TEST_PLAYER', activityTestPage('ActivityTestPlayerPage')),
    open('ACTIVITY_STAND_ALONE_PLAYER', ActivityPlayerPage),

    // The desktop shell opens these on files, with or without a signed-in user.
    open('LESSON_BUILDER_OFFLINE', lazyPage(loadBuilder), { config: { isLocalApp: true } }),
    open(
      'LESSON_BUILDER_AS_WHITEBOARD',
      lazyPage(() => import('./WhiteboardPage.tsx')),
      { documentTitle: lang.homepage.quickLinks.whiteboard },
    ),
    open('LESSON_PRESENTER_OFFLINE', lazyPage(loadPresenter), { config: { isLocalApp: true } }),
    open(
      'LESSON_PRESENTER_SESSION_MANAGER',
      lazyPage(() => import('#presenter/page/SessionWindowPage.tsx')),
    ),
    open('EDIT_ACTIVITY_OFFLINE', ActivityBuilder, { config: { isLocalApp: true } }),
    ['/assessment-builder-offline', [AssessmentBuilder, true, { config: { isLocalApp: true } }]],
    ['/assessment-whiteboard', [AssessmentPresenterPage, true, { config: { isLocalApp: true } }]],
    ['/assessment-print', [AssessmentPrintPage, true, {}]],
  ]
}

/**
 * The parameters of open and signedIn, kept as one tuple so that the two accept the same. The key
 * must be one of ROUTES, so a route that does not exist there is refused by the compiler.
 */
type Row = [key: keyof typeof ROUTES, Page: ComponentType<RouteProps>, options?: RouteOptions]

/** A page for everybody. */
function open(...[key, Page, options = {}]: Row): RouteEntry {
  // The values in ROUTES have no leading slash; it is added here, as in the redirect to the class
  // page in Home.
  return [`/${ROUTES[key]}`, [Page, true, options]]
}

/** A page for signed-in users. */
function signedIn(...[key, Page, options]: Row): RouteEntry {
  // The options are spread after auth, so an entry could set auth itself; none in the list does.
  // Spreading undefined adds nothing, which lets the options be left out.
  return open(key, Page, { auth: true, ...options })
}

/**
 * Needs the language texts to be loaded before it is first rendered.
 */
export default function Pages() {
  // Only now are the texts there in the page's language.
  const [routes] = useState(() => AppRoutes(listRoutes()))
  // The same routes are passed on every render. Listing them anew would create new lazy
  // components, and React would then unmount the open page and lose its state.
  return <OVRouter>{routes}</OVRouter>
}
