/*
 * Maps each node type to a function that gives its view class, so a view's code is fetched when
 * its node is opened and not with the page. The `Record` over `NodeType` makes the type checker
 * reject a node type without an entry. The caller builds the view itself; these functions only
 * deliver the class.
 */
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { NodeType } from '../tree/nodes.ts'
import { OverviewView } from './OverviewView.tsx'

/** What fetches the view of each kind of node. */
export const NODE_VIEWS: Record<NodeType, () => Promise<ViewClass>> = {
  // Imported at the top, so this one needs no further request, but it is wrapped to give a promise
  // like the others.
  OVERVIEW: async () => OverviewView,
  FEED: async () => (await import('./MyFeedView.tsx')).MyFeedView,
  CLASS: loadHome,
  HOMEPAGE: loadHome,
  ROSTER: async () => (await import('../roster/ClassRosterView.tsx')).ClassRosterView,
  GROUPING: async () => (await import('../groupings/GroupingPageView.ts')).GroupingPageView,
  LESSON: async () => (await import('../delivered/lessons/DeliveredLessonsTab.tsx')).DeliveredLessonsTab,
  POLL: async () => (await import('../delivered/polls/PollSessionsTab.tsx')).PollSessionsTab,
  ASSESSMENT: async () =>
    (await import('../delivered/assessments/DeliveredAssessmentsTab.tsx')).DeliveredAssessmentsTab,
  ASSIGNMENT: async () => (await import('../delivered/assignments/ClassAssignmentsTab.tsx')).ClassAssignmentsTab,
  NOTEBOOKS: async () => (await import('../../ui-notebook/builder/ClassNotebooksView.ts')).ClassNotebooksView,
  LEADERBOARD: async () => (await import('../../leaderboard/ClassLeaderboardView.tsx')).ClassLeaderboardView,
  CALENDAR: async () => (await import('#assignments/planner/PlannerCalendarView.tsx')).PlannerCalendarView,
}

async function loadHome(): Promise<ViewClass> {
  // Only a student without the cloud gets the student's view. A student with the cloud enabled
  // shares the other view with teachers. The choice is made on each call, not when the table is
  // built.
  if (UserContext.isStudent() && !AppConfig.isCloudEnabled())
    return (await import('./StudentClassView.tsx')).StudentClassView
  return (await import('./TeacherClassDetailView.tsx')).TeacherClassDetailView
}
