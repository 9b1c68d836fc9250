/*
 * Chooses one of three sets of texts for a class without students, and with it what the button
 * does: open the drive, or call back to add students.
 */
import './roster.css'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Icon } from '../shell/blocks.tsx'
import { isStudentGenerated, takesOnlySystemLists } from '../shell/classRules.ts'

interface GettingStartedRosterCardProps {
  classDetail: Partial<SectionRecord>
  onStudentAdd: () => void
}

/** Tells the teacher of a class without students what comes next. */
export function GettingStartedRosterCard({ classDetail, onStudentAdd }: GettingStartedRosterCardProps) {
  const { sisOnly, studentGenerated, teacherGenerated } = lang.class.teacher.dashboard.gettingStarted.roster
  // Only an explicit false counts: the record may be partial, and a missing editable does not make
  // the class wait.
  const waitsForSchool = takesOnlySystemLists() || classDetail.editable === false
  // Waiting for the school wins over how the class gets its students, so a class with editable
  // false gets sisOnly even if its students join by themselves.
  const texts = waitsForSchool ? sisOnly : isStudentGenerated(classDetail) ? studentGenerated : teacherGenerated
  return (
    <section className="ov-card ov-class-card ov-roster-start">
      <Icon name="user-group" className="object-icon k-lesson" />
      <div className="ov-grow">
        <h2>{texts.headerTxt}</h2>
        <p className="ov-class-note">{texts.bodyTxt}</p>
      </div>
      <Button
        text={texts.actionTxt}
        action={() => (waitsForSchool ? AppRouter.navigate('/home/drive') : onStudentAdd())}
      />
    </section>
  )
}
