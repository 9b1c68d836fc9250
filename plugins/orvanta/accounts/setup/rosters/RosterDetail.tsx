import { Awaited, Facts } from '#classes/class-page/shell/blocks.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { RosterClass } from '#tenant-server/contract/setup.ts'
import { DetailFrame, People } from '../page/parts.tsx'
import { TenantSetupService } from '../TenantSetupService.ts'

export function RosterDetail({ classData: { id, title, code, staff } }: { classData: RosterClass }) {
  const { rosters, list } = lang.config
  const roster = useLoaded(id, () => TenantSetupService.getRoster(id))
  return (
    <DetailFrame title={title}>
      <Facts facts={[[rosters.code, code]]} />
      <People term={rosters.teachers} people={staff} />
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
