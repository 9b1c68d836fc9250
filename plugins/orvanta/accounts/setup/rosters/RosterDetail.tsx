import { StaffSectionService } from '#classes/class-page/services/StaffSectionService.ts'
import { Awaited, Facts } from '#classes/class-page/shell/blocks.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { RosterClass, RosterPerson } from '#tenant-server/contract/setup.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { DetailFrame, nameOf, People } from '../page/parts.tsx'
import { TenantSetupService } from '../TenantSetupService.ts'
import { AddTeacher } from './AddTeacher.tsx'

interface RosterDetailProps {
  classData: RosterClass
  /** Its teachers are others now. */
  onChange: (section: RosterClass) => void
}

export function RosterDetail({ classData, onChange }: RosterDetailProps) {
  const { id, title, code, staff } = classData
  const { rosters, list } = lang.config
  const roster = useLoaded(id, () => TenantSetupService.getRoster(id))
  const mayChange = UserStore.hasPermission('USER_MANAGE')
  const remove = async (teacher: RosterPerson) => {
    // Two teachers may have one name.
    const name = formatUserFullname({ ...teacher, namesakeLogin: teacher.userName })
    const question = stringFormat(lang.core.list.remove, name)
    if (!(await confirmRemoval(question, title, lang.class.roster.detail.remove))) return
    try {
      await StaffSectionService.removeTeacher(id, teacher.id)
      onChange({ ...classData, staff: staff.filter((one) => one.id !== teacher.id) })
    } catch (failure) {
      showRefusal(failure, lang.config.details.errors.createItemFailed)
    }
  }
  const renderRemoval = (teacher: RosterPerson) => (
    <IconButton
      icon="p-icon-trash-o"
      label={stringFormat(lang.core.list.remove, nameOf(teacher))}
      onClick={() => remove(teacher)}
    />
  )
  return (
    <DetailFrame title={title}>
      <Facts facts={[[rosters.code, code]]} />
      <People
        term={rosters.teachers}
        people={staff}
        action={mayChange && staff.length > 1 ? renderRemoval : undefined}
      />
      {mayChange && (
        <AddTeacher
          key={`${id} ${staff.length}`}
          section={classData}
          onAdd={(teacher) => onChange({ ...classData, staff: [...staff, teacher] })}
        />
      )}
      <Awaited answer={roster}>
        {({ students }) => (
          <People
            term={stringFormat(list.heading, rosters.students, students.length)}
            people={students}
            empty={rosters.noStudents}
          />
        )}
      </Awaited>
    </DetailFrame>
  )
}
