/*
 * Maps the kind of a tree node to a function that fetches its view class. Most views are imported
 * only when that function is called, so opening one tab does not load the others. Views from
 * classParts are merged in at each lookup.
 */
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { classParts } from '../classParts.ts'
import type { NodeType } from '../tree/nodes.ts'
import { OverviewView } from './OverviewView.tsx'

async function loadHome(): Promise<ViewClass> {
  // A student gets the small join view only where the cloud is not enabled; all others, students
  // with the cloud included, get the detail view.
  if (UserContext.isStudent() && !AppConfig.isCloudEnabled())
    return (await import('./StudentClassView.tsx')).StudentClassView
  return (await import('./TeacherClassDetailView.tsx')).TeacherClassDetailView
}

const OWN_VIEWS = {
  // Imported at the top of the file, so it only needs a promise to fit the others.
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
}

/** What fetches the view of a kind of node. The tree has no nodes of a kind without one. */
export function viewOfNode(type: string): (() => Promise<ViewClass>) | undefined {
  // The parts are spread last: an entry for "POLL" there would replace the one above.
  const views: Partial<Record<NodeType, () => Promise<ViewClass>>> = { ...OWN_VIEWS, ...classParts.nodeViews }
  // The cast checks nothing. An unknown type gives undefined, which the caller must handle.
  return views[type as NodeType]
}
