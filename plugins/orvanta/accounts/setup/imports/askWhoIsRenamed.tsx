/*
 * Lists the people whom an import would give another name, and returns the row numbers that were
 * ticked as mere renamings. The list keeps its ticks in React state for display and reports each
 * change to askWhoIsRenamed, which holds the latest rows until the modal is answered.
 */
import { useState } from 'react'
import { fillPlaces } from '#foundation/locale/fillPlaces.tsx'
import { lang } from '#foundation/locale/lang.ts'
import type { OtherPerson } from '#tenant-server/contract/setup.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { ask } from '#ui-kit/modals/ask.tsx'

/** The rows of an import that only rename somebody; the others would turn people into someone else. */
export async function askWhoIsRenamed(people: readonly OtherPerson[]): Promise<number[] | undefined> {
  const { title, submit } = lang.config.uploader.otherPeople
  // Stays empty if nothing is ticked, so importing then gives an empty list, which differs from
  // the undefined of a cancelled question.
  let rows: number[] = []
  const answer = await ask({
    title,
    defaultAnswer: 'import',
    answers: [
      { id: 'cancel', text: lang.config.actions.cancel },
      { id: 'import', text: submit, buttonType: 1 },
    ],
    body: <OtherPeople people={people} onChange={(ticked) => (rows = ticked)} />,
  }).answer
  return answer === 'import' ? rows : undefined
}

function OtherPeople(props: { people: readonly OtherPerson[]; onChange: (rows: number[]) => void }) {
  const { people, onChange } = props
  const [ticked, setTicked] = useState<number[]>([])
  const { msg, row } = lang.config.uploader.otherPeople
  const tick = (rowNumber: number, isTicked: boolean) => {
    // The row is taken out before it may be added, so it can't appear twice. Ticking 4 and then 2
    // gives 4, 2; unticking 4 leaves 2.
    const others = ticked.filter((other) => other !== rowNumber)
    const rows = isTicked ? [...others, rowNumber] : others
    setTicked(rows)
    onChange(rows)
  }
  return (
    <>
      <p>{msg}</p>
      <ul>
        {people.map(({ rowNumber, userName, name, newName }) => (
          <li key={rowNumber}>
            <Tick checked={ticked.includes(rowNumber)} onChange={(isTicked) => tick(rowNumber, isTicked)}>
              {fillPlaces(row, <bdi>{name}</bdi>, <bdi>{newName}</bdi>)} <small dir="ltr">{userName}</small>
            </Tick>
          </li>
        ))}
      </ul>
    </>
  )
}
