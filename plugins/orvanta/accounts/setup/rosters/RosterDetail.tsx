import { Awaited, Facts } from '#classes/class-page/shell/blocks.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { RosterClass } from '#tenant-server/contract/setup.ts'
import { DetailFrame, People } from '../page/parts.tsx'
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
  return (
    <DetailFrame title={title}>
      <Facts facts={[[rosters.code, code]]} />
      <People term={rosters.teachers} people={staff} />
      {UserStore.hasPermission('USER_MANAGE') && (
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
