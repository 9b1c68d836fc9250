/** How the wheel and other windows steer a page that shows a lesson. The first four go to the whiteboard's page alone. */
export const EVENTS = {
  START_AS_DESKTOP: 'whiteboard-desktop-start',
  START_AS_WHITEBOARD: 'whiteboard-start',
  START_AS_POLL_RESULTS: 'whiteboard-poll-results-start',
  ADD_POLLING_CARD: 'polling-card-add',
  POLLING_CARDS_QUERY: 'polling-cards-query',
  POLLING_CARDS_ANSWER: 'polling-cards-answer',
  EXIT_WHITEBOARD: 'whiteboard-leave',
  INSERT_LOCAL_IMAGE: 'local-image-insert',
  CURRENT_CARD_REQUEST: 'current-card-request',
  SESSION_STATE: 'session-state',
} as const
