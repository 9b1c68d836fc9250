// Kept for its names: nothing in the product uses this file.

/** The ids of the quick links, for whoever needs to name one. */
export const QuickLinkConstants = {
  LINKNAMES: {
    INSTANT_WHITEBOARD: 'instant-whiteboard-quicklink',
    QUICK_POLL: 'quick-poll-quicklink',
    CREATE_LESSON: 'create-lesson-quicklink',
    CREATE_ACTIVITY: 'create-activity-quicklink',
    CREATE_ASSESSMENT: 'create-assessment-quicklink',
  },
} as const
