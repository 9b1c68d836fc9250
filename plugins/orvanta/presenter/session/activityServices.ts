/** The quick polls by their kind, each with the operation that starts it. */
export const POLL_START_OPERATIONS = {
  creative: 'startCreative',
  'word-seed': 'startWordSeed',
  text: 'startText',
  number: 'startNumber',
  multiple: 'startMultipleChoice',
  scale: 'startScale',
  'true-false': 'startTrueFalse',
  'yes-no-other': 'startYesNoOther',
} as const

/** What runs in a session comes in pieces of code of its own: a page that only shows who is there needs neither. */
export const activityServices = {
  polls: async () => (await import('../polls/service/PollService.ts')).PollService,
  deliveries: async () => (await import('#assessment/services/AssessmentDeliveryService.ts')).AssessmentDeliveryService,
}

export type Polls = Awaited<ReturnType<typeof activityServices.polls>>
export type Deliveries = Awaited<ReturnType<typeof activityServices.deliveries>>
