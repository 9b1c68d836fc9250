import { useEffect, useEffectEvent, useState } from 'react'
import { StaffSectionService } from '#classes/class-page/services/StaffSectionService.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { RosterClass, RosterPerson, UserRecord } from '#tenant-server/contract/setup.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { EntityAdminService } from '../entities/EntityAdminService.ts'
import { showDone } from '../notices.ts'

const SUGGESTIONS = 25

interface AddTeacherProps {
  section: RosterClass
  onAdd: (teacher: RosterPerson) => void
}

/** Gives a class another teacher, also when those that it has have left the school. */
export function AddTeacher({ section, onAdd }: AddTeacherProps) {
  const { rosters, details } = lang.config
  const [reads] = useState(() => new NewestRead())
  const [found, setFound] = useState<UserRecord[]>([])
  const [choice, setChoice] = useState<UserRecord | string>('')
  const [isBusy, setBusy] = useState(false)

  const suggest = async (text: string) => {
    try {
      const read = await reads.run(() =>
        EntityAdminService.searchEntities<UserRecord>('staff', text, { pageSize: SUGGESTIONS }, 'lastName', 'ASC'),
      )
      if (read) setFound((read.answer.data ?? []).filter((colleague) => mayTeach(section, colleague)).map(withFullName))
    } catch (failure) {
      showRefusal(failure, details.errors.readFailed)
    }
  }
  const suggestAll = useEffectEvent(() => suggest(''))
  useEffect(() => void suggestAll(), [])

  const handleChange = (next: unknown) => {
    setChoice(next as UserRecord | string)
    if (typeof next === 'string') void suggest(next)
  }
  const add = async () => {
    if (typeof choice === 'string') return
    setBusy(true)
    try {
      await StaffSectionService.addSections(choice.id, [{ id: section.id }])
      showDone(stringFormat(rosters.teacherAdded, formatUserFullname(choice), section.title))
      onAdd(choice)
    } catch (failure) {
      showRefusal(failure, details.errors.createItemFailed)
    } finally {
      setBusy(false)
    }
  }
  return (
    <div className="ov-setup-adding">
      <Field label={rosters.addTeacher}>
        {(control) => (
          <Combobox
            {...control}
            data={found}
            textField="fullName"
            valueField="id"
            filter={false}
            placeholder={rosters.teacherPlaceholder}
            value={choice}
            onChange={handleChange}
          />
        )}
      </Field>
      <Button text={rosters.addBtn} disabled={typeof choice === 'string'} isLoading={isBusy} action={add} />
    </div>
  )
}

function mayTeach({ staff }: RosterClass, { id, userStatus }: UserRecord): boolean {
  return userStatus && !staff.some((teacher) => teacher.id === id)
}

const withFullName = (colleague: UserRecord) => ({
  ...colleague,
  fullName: formatUserFullname({ ...colleague, namesakeLogin: colleague.userName }),
})
