/*
 * Answers each message to the background worker with exactly one reply.
 */
import { answerLzmaRequest, type LzmaRequest } from './answerLzmaRequest.ts'

addEventListener('message', ({ data }: MessageEvent<LzmaRequest>) => postMessage(answerLzmaRequest(data)))
