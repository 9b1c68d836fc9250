/*
 * Turns certain refusals of an account list into questions, and the administrator's answers into
 * fields for the next sending. askAboutList finds the question by the refusal's error key and
 * hands it the data of the refusal. Yes-or-no questions answer with "true", and those about people
 * with row numbers through asField. Undefined means that the file must not be sent again.
 */
import { fillPlaces } from '#foundation/locale/fillPlaces.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { envelopeOf, errorKeysOf } from '#foundation/rest/post.ts'
import { type ListedPerson, type OtherPerson, SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'
import { tickPeople } from './tickPeople.tsx'
import { USER_COLUMNS } from './userTemplate.ts'

/**
 * The fields to add to the upload, or undefined where nothing was agreed to.
 */
type Answer = Promise<Record<string, string> | undefined>

/** By why the school has refused a list of accounts: the question to the administrator, and the answer as fields. */
const QUESTIONS: Record<string, (data: never, fileName: string) => Answer> = {
  // Names the unknown columns and lists the known ones, so that a misspelt header can be
  // recognised before it is left out.
  [SETUP_REFUSALS.unknownColumns]: async ({ columns }: { columns: string[] }, fileName) => {
    const { title, msg, known, leaveOut } = lang.config.uploader.unknown
    const body = (
      <>
        <p>{stringFormat(msg, fileName)}</p>
        <p>
          <b>{listNames(columns)}</b>
        </p>
        <p>{stringFormat(known, listNames(Object.values(USER_COLUMNS)))}</p>
      </>
    )
    return (await isSure({ title, body, act: leaveOut })) ? { leavesOut: 'true' } : undefined
  },
  [SETUP_REFUSALS.otherPeople]: async ({ people }: { people: OtherPerson[] }) => {
    const { title, msg, row } = lang.config.uploader.otherPeople
    const describe = ({ name, newName }: OtherPerson) => fillPlaces(row, <bdi>{name}</bdi>, <bdi>{newName}</bdi>)
    // Ticking rows 4 and 7 gives "0,4,7", and agreeing with nothing ticked gives "0". Cancelling
    // gives undefined, which asField passes on.
    return asField('renaming', await tickPeople({ title, msg, people, describe }))
  },
  [SETUP_REFUSALS.inactivePeople]: async ({ people }: { people: ListedPerson[] }) => {
    const describe = ({ name }: ListedPerson) => <bdi>{name}</bdi>
    return asField('activating', await tickPeople({ ...lang.config.uploader.inactivePeople, people, describe }))
  },
  [SETUP_REFUSALS.sharedPasswords]: async ({ count }: { count: number }) => {
    const { title, msg } = lang.config.uploader.sharedPasswords
    const { submit: act } = lang.config.uploader.otherPeople
    return (await isSure({ title, body: stringFormat(msg, count), act })) ? { sharesPasswords: 'true' } : undefined
  },
}

/** Asks what the school wants to know before it imports a list. Nothing: there is no question, or no agreement. */
export async function askAboutList(refusal: unknown, fileName: string): Answer {
  // Only the first key with a question is asked about; the rest can come up again when the file is
  // resent.
  const question = errorKeysOf(refusal).flatMap((key) => QUESTIONS[key] ?? [])[0]
  // The arguments aren't evaluated when there is no question, so the envelope is needed only for a
  // refusal that has one.
  return question?.(envelopeOf(refusal)!.data as never, fileName)
}

/** An empty field isn't sent, and row 0 is none. */
const asField = (name: string, rows?: number[]) => rows && { [name]: [0, ...rows].join() }
