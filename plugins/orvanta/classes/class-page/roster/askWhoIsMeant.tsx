import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { DoubtfulName, KnownStudent } from '#tenant-server/contract/classes.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { isSure } from '#ui-kit/modals/isSure.ts'

/** By the place of a doubtful name, the id of the student whom it means. An empty one stands for a new student. */
type Meant = ReadonlyMap<number, string>

export async function askWhoIsMeant(names: readonly DoubtfulName[]): Promise<Meant | undefined> {
  const { known, submit } = lang.class.roster.add
  let meant: Meant = new Map(names.map(({ place, proposal }) => [place, proposal]))
  const body = <Doubts names={names.toSorted(byDoubt)} first={meant} onChange={(change) => (meant = change)} />
  const { title, cancel: stay } = known
  return (await isSure({ title, body, act: submit, stay, defaultAnswer: 'yes' })) ? meant : undefined
}

/** Where there is more than one student to choose from, or probably none, the teacher has to look. */
function byDoubt(one: DoubtfulName, other: DoubtfulName): number {
  const isClear = ({ students, proposal }: DoubtfulName) => students.length === 1 && proposal !== ''
  return Number(isClear(one)) - Number(isClear(other))
}

interface DoubtsProps {
  names: readonly DoubtfulName[]
  first: Meant
  onChange: (meant: Meant) => void
}

function Doubts({ names, first, onChange }: DoubtsProps) {
  const [meant, setMeant] = useState(first)
  const { msg, newOne } = lang.class.roster.add.known
  const chosen = [...meant.values()]
  const choose = (place: number, id: string) => {
    const change = new Map(meant).set(place, id)
    setMeant(change)
    onChange(change)
  }
  return (
    <>
      <p>{msg}</p>
      <ul className="ov-roster-doubts ov-stack mod-tight">
        {names.map(({ place, name, students }) => {
          const free = students.filter(({ id }) => id === meant.get(place) || !chosen.includes(id))
          return (
            <li key={place}>
              <bdi>{name}</bdi>
              <DropdownList
                aria-label={name}
                valueField="id"
                textField="text"
                data={[
                  ...free.map((student) => ({ id: student.id, text: describe(student) })),
                  { id: '', text: newOne },
                ]}
                value={meant.get(place)}
                onChange={(option) => choose(place, (option as { id: string }).id)}
              />
            </li>
          )
        })}
      </ul>
    </>
  )
}

/** The user name first: the end may be cut. */
function describe({ userName, classes, isHere }: KnownStudent): string {
  return [userName, ...(isHere ? [lang.class.roster.add.known.here] : classes)].join(' · ')
}
