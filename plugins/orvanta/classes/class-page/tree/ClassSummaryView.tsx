/*
 * Shows the facts of one class in a card: its first and last day, its grade level and, where the
 * school has both kinds of list, whether the students or the teacher fill it.
 */
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { parseDay, type SectionRecord } from '#tenant-server/contract/classes.ts'
import { Facts, TitledCard } from '../shell/blocks.tsx'
import { isStudentGenerated, isTeacherGenerated } from '../shell/classRules.ts'

/** A class's term, and who fills its list. */
export function ClassSummaryView({ classInfo }: { classInfo: Partial<SectionRecord> }) {
  const { header, startDateLabel, endDateLabel, gradeLevelLabel, rosterType } =
    lang.class.teacher.dashboard.classSummary
  // With just one of the two kinds enabled, the last fact gets false in place of a text.
  const showRosterType = AppConfig.isStudentRosterEnabled() && AppConfig.isTeacherRosterEnabled()
  // The rule for students is asked first and wins if both hold. If neither does, the result is
  // false and there is no type to name.
  const type =
    (isStudentGenerated(classInfo) && rosterType.student) || (isTeacherGenerated(classInfo) && rosterType.teacher)
  // The record is partial, so a day may be missing; it goes through parseDay all the same, which
  // comes before any formatting.
  const format = (day?: string) => DateFormatter.format(parseDay(day), 'SHORT_DATE')
  return (
    <TitledCard title={header}>
      <Facts
        facts={[
          [startDateLabel, format(classInfo.startDate)],
          [endDateLabel, format(classInfo.endDate)],
          [gradeLevelLabel, builtInName(classInfo.educationLevel?.name)],
          [rosterType.rosterTypeLbl, showRosterType && type],
        ]}
      />
    </TitledCard>
  )
}
