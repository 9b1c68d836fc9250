/*
 * Fills a `Turns` with more tasks than it has places and compares the order in which they begin or
 * end. When a place is free, the crowd whose latest turn is longest ago goes first, then the
 * person of whom that is true, then whoever came first. A person is named by the first letter of
 * the task, or taken from `workingFor`.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { Turns } from './Turns.ts'
import { workingFor } from './workingFor.ts'
import { Left, workTogether } from './workTogether.ts'

test('nobody waits behind all that another has sent', async () => {
  const turns = new Turns(1)
  const done: string[] = []
  const send = (task: string) =>
    turns.take(async () => {
      await setImmediate()
      done.push(task)
    }, task[0])
  await Promise.all(['a1', 'a2', 'a3', 'a4', 'b1', 'b2', 'c1'].map(send))
  // After `a1`, b and c have had no turn yet and go before `a2`. From then on the one served
  // longest ago is next.
  expect(done.join(' ')).toBe('a1 b1 c1 a2 b2 a3 a4')
})

test('one person never holds all places', async () => {
  const turns = new Turns(2, { ofEach: 1 })
  const ends: (() => void)[] = []
  const begun: string[] = []
  const send = (task: string) =>
    turns.take(() => {
      begun.push(task)
      return new Promise<void>((resolve) => ends.push(resolve))
    }, task[0])
  const all = ['a1', 'a2', 'a3', 'b1', 'b2', 'c1'].map(send)
  expect(begun).toEqual(['a1', 'b1'])
  while (ends.length > 0) {
    ends.shift()!()
    // The next task begins, and adds its end to `ends`, only after the ended one has settled.
    // Without this pause the loop could stop too early and leave tasks that never end.
    await setImmediate()
  }
  await Promise.all(all)
  expect(begun.slice(2)).toEqual(['c1', 'a2', 'b2', 'a3'])
  expect(turns.isIdle).toBe(true)
})

test('a teacher waits for none of a whole class, and has a place that learners leave free', async () => {
  const work = async (turns: Turns) => {
    const done: string[] = []
    const send = (name: string) =>
      workingFor.run({ name, isStaff: name.startsWith('teacher') }, () =>
        turns.take(async () => {
          done.push(`${name} begins`)
          await setImmediate()
          done.push(name)
        }),
      )
    await Promise.all(['a', 'b', 'c', 'teacher 1', 'teacher 2'].map(send))
    return done
  }
  const inOrder = (await work(new Turns(1))).filter((step) => !step.endsWith('begins'))
  // The crowds alternate, so the second teacher comes before `c`, although `c` was sent earlier.
  expect(inOrder).toEqual(['a', 'teacher 1', 'b', 'teacher 2', 'c'])
  expect((await work(new Turns(2, { ofLearners: 1 }))).slice(0, 2)).toEqual(['a begins', 'teacher 1 begins'])
})

test('what several learners wait for is done in the turn of the first of them', async () => {
  const turns = new Turns(1)
  const done: string[] = []
  const as = <Result>(name: string, work: () => Result) => workingFor.run({ name, isStaff: false }, work)
  const draw = (page: string) =>
    turns.take(async () => {
      await setImmediate()
      done.push(page)
    })
  const pages = ['a1', 'a2', 'a3', 'a4'].map((page) => as('a', () => workTogether(() => draw(page))))
  // b has had no turn yet, so `a4` may be done in b's turn and overtakes `a2` and `a3`.
  as('b', pages[3]!.join)
  await Promise.all(pages.map(({ result }) => result))
  expect(done).toEqual(['a1', 'a4', 'a2', 'a3'])
})

test('what all have left before its turn goes from the line at once, but for what has to be done anyway', async () => {
  const turns = new Turns(1)
  const done: string[] = []
  let end = () => {}
  const first = turns.take(
    () =>
      new Promise<void>((resolve) => {
        end = resolve
      }),
  )
  const wait = (name: string, mayBeLeft: boolean) =>
    turns.take(async () => void done.push(name), undefined, mayBeLeft).catch((error) => error)
  const { result, leaveAll } = workingFor.run({ name: 'maya', isStaff: false }, () =>
    workTogether(() => [wait('page 1', true), wait('page 2', true), wait('count', false)]),
  )
  // The pages are still in the line, as `first` holds the one place. They are dropped when it
  // ends, before the next task is chosen.
  leaveAll()
  end()
  await first
  expect(await Promise.all(result)).toEqual([expect.any(Left), expect.any(Left), undefined])
  expect(done).toEqual(['count'])
})
