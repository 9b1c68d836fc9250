import { isSure } from '#ui-kit/modals/isSure.ts'
import { describeStake, findStake, type Stake } from './atStake.ts'

export interface EndQuestion {
  title: string
  /** Stands above what the class loses. */
  message?: string
  stay?: string
  act: string
}

/** The question before something ends for a whole class. Where nobody would miss it, nobody is asked. */
export async function mayEnd(question: EndQuestion): Promise<boolean> {
  const stake = await findStake()
  return !stake || askToEnd(question, stake)
}

export function askToEnd({ message, ...question }: EndQuestion, stake?: Stake): Promise<boolean> {
  const texts = [message ?? [], stake ? describeStake(stake) : []].flat()
  const body = texts.map((text) => <p key={text}>{text}</p>)
  return isSure({ ...question, body, isFinal: true })
}
