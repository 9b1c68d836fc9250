/*
 * Shows people with a tick box each and resolves to the chosen row numbers once the administrator
 * agrees. The caller supplies the texts and describes a person, so one list serves several
 * questions. People draws the list and reports each change to tickPeople, whose variable outlives
 * the modal's content.
 */
import { type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { ListedPerson } from '#tenant-server/contract/setup.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { isSure } from '#ui-kit/modals/isSure.ts'

interface TickPeopleProps<Person> {
  msg: string
  people: readonly Person[]
  describe: (person: Person) => ReactNode
}

/** Asks for which people an import may do what it would. Answers with the numbers of their rows. */
export async function tickPeople<Person extends ListedPerson>(
  question: TickPeopleProps<Person> & { title: string },
): Promise<number[] | undefined> {
  // Agreeing without a tick gives an empty list, and not agreeing gives undefined; callers must
  // keep the two apart.
  let rows: number[] = []
  const body = <People {...question} onChange={(ticked) => (rows = ticked)} />
  const { submit: act } = lang.config.uploader.otherPeople
  return (await isSure({ title: question.title, body, act, defaultAnswer: 'yes' })) ? rows : undefined
}

function People<Person extends ListedPerson>(props: TickPeopleProps<Person> & { onChange: (rows: number[]) => void }) {
  const { msg, people, describe, onChange } = props
  const [ticked, setTicked] = useState<number[]>([])
  const tick = (rowNumber: number, isTicked: boolean) => {
    // Rows are told apart by number alone, so numbers must be unique among the people. They stay
    // in the order of ticking, not of the file.
    const others = ticked.filter((other) => other !== rowNumber)
    const rows = isTicked ? [...others, rowNumber] : others
    setTicked(rows)
    onChange(rows)
  }
  return (
    <>
      <p>{msg}</p>
      <ul>
        {people.map((person) => (
          <li key={person.rowNumber}>
            <Tick checked={ticked.includes(person.rowNumber)} onChange={(isTicked) => tick(person.rowNumber, isTicked)}>
              {describe(person)} <small dir="ltr">{person.userName}</small>
            </Tick>
          </li>
        ))}
      </ul>
    </>
  )
}
