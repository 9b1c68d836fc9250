import { ask, noOrYes } from '#ui-kit/modals/ask.tsx'
import { describeStake, findStake, type Stake } from './atStake.ts'

export interface EndQuestion {
  title: string
  /** Stands above what the class loses. */
  message?: string
  cancel: string
  act: string
}

/** The question before something ends for a whole class. Where nobody would miss it, nobody is asked. */
export async function mayEnd(question: EndQuestion): Promise<boolean> {
  const stake = await findStake()
  return !stake || askToEnd(question, stake)
}

export async function askToEnd({ title, message, cancel, act }: EndQuestion, stake?: Stake): Promise<boolean> {
  const texts = [message ?? [], stake ? describeStake(stake) : []].flat()
  const body = texts.map((text) => <p key={text}>{text}</p>)
  return (await ask({ title, body, answers: noOrYes(cancel, act, 'caution'), defaultAnswer: 'no' }).answer) === 'yes'
}
