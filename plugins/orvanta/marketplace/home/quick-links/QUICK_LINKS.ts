/** The tiles of the home page, in their order, by the names of their texts. Their folder is added once it is known. */
export const QUICK_LINKS = {
  whiteboard: { icon: 'p-icon-whiteboard', route: '/presenter/instantwhiteboard' },
  poll: { icon: 'p-icon-poll', route: '/' },
  lesson: { icon: 'p-icon-list-alt', route: '/planner/' },
  activity: { icon: 'p-icon-puzzle-piece', route: '/edit-activity/directory/' },
  assessment: { icon: 'p-icon-resource-icon-assessment', route: '/assessment-builder/directory/' },
} as const
