import type { Channels } from '../bus/channels.ts'
import type { Resource } from '../http/resource.ts'
import { accounts } from './accounts/accounts.ts'
import { analytics } from './analytics/analytics.ts'
import { assessmentTaking } from './assessmentEngine/studentRoutes.ts'
import { assessmentGiving } from './assessmentEngine/teacherRoutes.ts'
import { assessments } from './assessments/assessments.ts'
import { passages } from './assessments/passages.ts'
import { questions } from './assessments/questions.ts'
import { assignments } from './assignments/assignments.ts'
import { assignmentResponses } from './assignments/responses.ts'
import { assignmentTrackers } from './assignments/trackers.ts'
import { adfsSignIn } from './authProviders/adfsSignIn.ts'
import { authProviders } from './authProviders/authProviders.ts'
import { badges } from './badges/badges.ts'
import { leaderboard } from './badges/leaderboard.ts'
import { classes } from './classes/classes.ts'
import { deliveredWork } from './classes/deliveredWork.ts'
import { groupings } from './classes/groupings.ts'
import { history } from './classes/history.ts'
import { rosters } from './classes/rosters.ts'
import { collaborationChannels } from './collaboration/channels.ts'
import { collaboration } from './collaboration/collaboration.ts'
import { configuration } from './configuration/configuration.ts'
import { conversions } from './conversions/conversions.ts'
import { drive } from './drive/drive.ts'
import { driveItems } from './drive/driveItems.ts'
import { driveSharing } from './drive/driveSharing.ts'
import { outsideDrives } from './drive/outside/outsideDrives.ts'
import { feed } from './feed/feed.ts'
import { files } from './files/files.ts'
import { googleClassroom } from './googleClassroom/googleClassroom.ts'
import { googleDriveApp } from './googleDriveApp/googleDriveApp.ts'
import { help } from './help/help.ts'
import { imports } from './imports/imports.ts'
import { bankChannels } from './itemBanks/channels.ts'
import { itemBanks } from './itemBanks/itemBanks.ts'
import { jobStatus } from './jobs/jobStatus.ts'
import { learningActivities } from './learningActivities/learningActivities.ts'
import { lessonChannels } from './lessons/channels.ts'
import { lessonArchives } from './lessons/lessonArchives.ts'
import { lessonSharing } from './lessons/lessonSharing.ts'
import { lessons } from './lessons/lessons.ts'
import { buying } from './marketplace/buying.ts'
import { flags } from './marketplace/flags.ts'
import { marketplace } from './marketplace/marketplace.ts'
import { publishing } from './marketplace/publishing.ts'
import { sales } from './marketplace/sales.ts'
import { notebooks } from './notebooks/notebooks.ts'
import { packs } from './packs/packs.ts'
import { parents } from './parents/parents.ts'
import { passwordChange } from './passwordChange/passwordChange.ts'
import { passwordReset } from './passwordReset/passwordReset.ts'
import { performanceBands } from './performanceBands/performanceBands.ts'
import { planner } from './planner/planner.ts'
import { polls } from './polls/polls.ts'
import { profile } from './profile/profile.ts'
import { referenceData } from './referenceData/referenceData.ts'
import { registration } from './registration/registration.ts'
import { reports } from './reports/reports.ts'
import { savedReports } from './reports/savedReports.ts'
import { requests } from './requests/requests.ts'
import { roles } from './roles/roles.ts'
import { rubrics } from './rubrics/rubrics.ts'
import { schools } from './schools/schools.ts'
import { sessionChannels } from './sessions/channels.ts'
import { sessions } from './sessions/sessions.ts'
import { signInProviders } from './signInProviders/signInProviders.ts'
import { social } from './social/social.ts'
import { standards } from './standards/standards.ts'
import { standardsAdmin } from './standards/standardsAdmin.ts'
import { themes } from './themes/themes.ts'
import { baseFiles } from './uploads/baseFiles.ts'
import { driveUploads } from './uploads/driveUploads.ts'
import { pastedPictures } from './uploads/pastedPictures.ts'
import { userImports } from './userImports/userImports.ts'
import { allRosters } from './users/allRosters.ts'
import { users } from './users/users.ts'
import { videoMarks } from './videoMarks/videoMarks.ts'
import { widgets } from './widgets/widgets.ts'

/** Everything that the server answers under its REST root. */
export const resources: readonly Resource[] = [
  accounts,
  adfsSignIn,
  allRosters,
  analytics,
  assessmentGiving,
  assessments,
  assessmentTaking,
  assignmentResponses,
  assignments,
  assignmentTrackers,
  badges,
  leaderboard,
  authProviders,
  baseFiles,
  classes,
  deliveredWork,
  groupings,
  history,
  rosters,
  googleClassroom,
  parents,
  collaboration,
  configuration,
  conversions,
  drive,
  driveItems,
  driveSharing,
  outsideDrives,
  driveUploads,
  feed,
  files,
  googleDriveApp,
  help,
  imports,
  itemBanks,
  jobStatus,
  learningActivities,
  lessonArchives,
  lessonSharing,
  lessons,
  marketplace,
  notebooks,
  buying,
  flags,
  publishing,
  sales,
  packs,
  passages,
  passwordChange,
  passwordReset,
  pastedPictures,
  performanceBands,
  planner,
  polls,
  profile,
  questions,
  referenceData,
  registration,
  reports,
  savedReports,
  requests,
  rubrics,
  roles,
  schools,
  sessions,
  signInProviders,
  social,
  standards,
  standardsAdmin,
  themes,
  userImports,
  users,
  videoMarks,
  widgets,
]

/** Every address on the event bus. Those of class sessions begin with a token, so the fixed names come first. */
export const channels: Channels = [...collaborationChannels, ...bankChannels, ...lessonChannels, ...sessionChannels]
