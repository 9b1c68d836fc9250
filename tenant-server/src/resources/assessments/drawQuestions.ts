import { randomInt } from 'node:crypto'
import type { Question } from '#assessment/model/Question.ts'
import { isBlankOption, looksOf, optionsOf } from '#question-types/rules/options.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { listAllQuestions } from './copyQuestions.ts'
import type { Holder } from './rights.ts'

/** As many of the source's questions as are asked for, or all. Those that the target has already come last. */
export function drawQuestions(actor: Actor, source: Holder, target: Holder, count: number): Question[] {
  const known = new Set(listAllQuestions(actor, target).map(contentOf))
  const all = listAllQuestions(actor, source)
  const fresh = new Set(all.filter((one) => !known.has(contentOf(one))))
  const drawn = drawAtRandom([...fresh], count)
  const repeats = all.filter((one) => !fresh.has(one))
  return [...drawn, ...drawAtRandom(repeats, count - drawn.length)]
}

/** What students see of a question. A copy has ids, points and a place of its own, and maybe another key. */
function contentOf(question: Question): string {
  const { activityType, instructions, metadata, activities = [] } = question
  const options = optionsOf(question).map((option) => (isBlankOption(option) ? option.cardJson : looksOf(option)))
  return JSON.stringify([
    activityType?.id,
    looksOf({ optionText: instructions, metadata }),
    metadata?.clozeText,
    metadata?.styles?.backgroundImage,
    // Saving leaves out empty options.
    options.filter(Boolean),
    activities.map(contentOf),
  ])
}

/** None twice, and in the order of the list. */
function drawAtRandom<Item>(items: readonly Item[], count: number): Item[] {
  let wanted = count
  return items.filter((_, index) => randomInt(items.length - index) < wanted && wanted-- > 0)
}
