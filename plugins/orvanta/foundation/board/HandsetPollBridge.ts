import { QUESTION_TYPES } from '../constants/QUESTION_CODES.ts'
import { schoolNow } from '../utils/schoolTime.ts'
import { Board } from './Board.ts'

interface PollOption {
  id: string
  optionText: string
  /** Its last word is the option's, in English. */
  textKey?: string
}

/** What handsets need of a running poll. */
export interface HandsetPoll {
  id: string
  /** Milliseconds since the epoch. */
  startTime: number
  activityType: { id: string }
  activityOptions: PollOption[]
  /** The question's id on the handsets. */
  roskelqQuestionId: string
}

/** A student's answer, as other devices send it too. */
export interface PollResponse {
  type: 'questionResponse'
  from: string
  data: {
    activityId: string
    responseTime: number
    optionAnswers?: { activityOptionId: string }[]
    answer?: string
  }
}

/** Between a running poll and the handsets of the board. */
export const HandsetPollBridge = {
  /** Handsets don't know the page's language: they say "True" where it says "Wahr". */
  getOptionIdByText(options: readonly PollOption[], text: string): string {
    const wanted = text.toLowerCase()
    const word = wanted.replace(/\P{L}/gu, '')
    const chosen =
      options.find(({ optionText }) => optionText.toLowerCase() === wanted) ??
      options.find(({ textKey }) => textKey?.split('.').at(-1) === word)
    return chosen?.id ?? ''
  },

  mapToPollResponse(text: string, poll: HandsetPoll, deviceId: string | number): PollResponse {
    return {
      type: 'questionResponse',
      from: String(deviceId),
      data: { activityId: poll.id, responseTime: schoolNow() - poll.startTime, ...readAnswer(text, poll) },
    }
  },

  getDevices: () => Board.getDevices(),
  sendTrueFalse: (poll: HandsetPoll) => Board.askTrueFalseQuestion(poll.roskelqQuestionId, 0),
  sendYesNoOther: (poll: HandsetPoll) => Board.askYesNoQuestion(poll.roskelqQuestionId, 1),
  sendMultiple: (poll: HandsetPoll) =>
    Board.askMultipleChoiceQuestion(poll.roskelqQuestionId, poll.activityOptions.length, 1),
  sendText: (poll: HandsetPoll) => Board.askTextQuestion(poll.roskelqQuestionId),
  sendNumber: (poll: HandsetPoll) => Board.askNumericQuestion(poll.roskelqQuestionId),
  sendScale: (poll: HandsetPoll) => Board.askLikertQuestion(poll.roskelqQuestionId, 5),
  stopQuestion: () => Board.stopQuestion(),
}

function readAnswer(text: string, { activityType, activityOptions }: HandsetPoll): Partial<PollResponse['data']> {
  switch (activityType.id) {
    case QUESTION_TYPES.MULTIPLE_CHOICE.id:
    case QUESTION_TYPES.TRUE_FALSE.id:
      return choose(HandsetPollBridge.getOptionIdByText(activityOptions, text))
    case QUESTION_TYPES.LIKERT_SCALE.id: {
      const option = /^\d+$/.test(text) ? activityOptions[Number(text) - 1] : undefined
      return option ? choose(option.id) : {}
    }
    case QUESTION_TYPES.SHORT_TEXT.id:
    case QUESTION_TYPES.NUMBER.id:
    case QUESTION_TYPES.WORD_SEED.id:
      return { answer: text }
    default:
      return {}
  }
}

const choose = (activityOptionId: string) => ({ optionAnswers: [{ activityOptionId }] })
