import { Board, HANDSET_RESPONSE } from '#foundation/board/Board.ts'
import { HandsetPollBridge } from '#foundation/board/HandsetPollBridge.ts'
import { BoardEventBus } from '#foundation/events/buses.ts'

/** What a running poll uses of the board, within reach of a story. */
const board = { Board, BoardEventBus, HandsetPollBridge, HANDSET_RESPONSE, heard: [] as unknown[] }
export type BoardPage = typeof board

Object.assign(window, { board })
