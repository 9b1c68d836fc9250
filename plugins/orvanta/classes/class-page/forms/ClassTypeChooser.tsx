/*
 * Shows a card for each roster type that the school allows, with a button to choose it and a list
 * of the features it brings. It saves nothing itself: the choice goes to the parent, which answers
 * by passing back the type being saved, and that card's button then shows as loading.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ClassFeatureList } from './ClassFeatureList.ts'

interface ClassTypeChooserProps {
  /**
   * Also switches on the tooltip that says a name is needed.
   */
  disableBtns?: boolean
  /** The type with which the class is being saved. */
  savingType?: string
  onTypeDidClick: (rosterTypeId: string) => void
}

/** The kinds of class lists that the school offers, each with what it brings. */
export function ClassTypeChooser({ disableBtns, savingType, onTypeDidClick }: ClassTypeChooserProps) {
  const { studentGenerated, teacherGenerated, needsName } = lang.class.teacher.createEditClass.create
  // Types that the school does not have are filtered out before the cards are numbered, so the
  // first one left gets the primary button. If only the teacher's type is allowed, that is the
  // one. The student type alone asks for the features that need accounts.
  const types = [
    { id: ROSTER_TYPES.STUDENT, ...studentGenerated },
    { id: ROSTER_TYPES.TEACHER, ...teacherGenerated },
  ].filter(({ id }) => AppConfig.getRosterTypes().includes(id))
  return (
    <div className="ov-class-pair">
      {types.map(({ id, title, description, button }, index) => (
        <section key={id} className="ov-card ov-class-card ov-class-type">
          <h3>{title}</h3>
          <p className="ov-class-note">{description}</p>
          <Button
            buttonType={index === 0 ? 1 : 2}
            text={button}
            tooltip={disableBtns ? needsName : ''}
            disabled={disableBtns}
            isLoading={savingType === id}
            action={() => onTypeDidClick(id)}
          />
          <ul className="ov-class-points">
            {ClassFeatureList.getEnabledFeatures({ withAccounts: id === ROSTER_TYPES.STUDENT }).map(
              ({ name, str, iconCls }) => (
                <li key={name}>
                  <span className={iconCls} aria-hidden />
                  {str}
                </li>
              ),
            )}
          </ul>
        </section>
      ))}
    </div>
  )
}
