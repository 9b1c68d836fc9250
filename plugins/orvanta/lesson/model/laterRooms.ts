export const POLL_STARTERS = {
  CREATIVE: 'startCreative',
  TRUE_FALSE: 'startTrueFalse',
  YES_NO_OTHER: 'startYesNoOther',
  MULTIPLE_CHOICE: 'startMultipleChoice',
  TEXT: 'startText',
  WORD_SEED: 'startWordSeed',
  NUMBER: 'startNumber',
  SCALE: 'startScale',
} as const

/** What lessons need of the rooms that are built on them. Each entry loads its module on demand. */
export const laterRooms = {
  findLBASectionsByAssessmentId: async (id: string) =>
    (await import('#assessment/services/findLBASectionsByAssessmentId.ts')).findLBASectionsByAssessmentId(id),
  loadPollService: async () => (await import('#presenter/polls/service/PollService.ts')).PollService,
}
