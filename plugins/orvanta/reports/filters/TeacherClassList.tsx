/*
 * Lists the classes of one teacher as buttons and reports the one that is pressed. The classes are
 * loaded by the teacher's id, and `ReportContentView` calls for the list with the loaded result.
 * The selection isn't kept here: a press goes to the parent, and the mark moves when `selection`
 * comes back changed.
 */
import { useId } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Entry } from '../model/ReportFilters.ts'
import { ReportContentView } from '../page/ReportContentView.tsx'
import { ReportFilterService } from '../services/ReportFilterService.ts'

interface TeacherClassListProps {
  teacher: Entry
  /**
   * Only its id is compared, so an entry from saved filters marks the right class although it is
   * another object. Undefined marks none.
   */
  selection?: Entry
  onSelectionDidChange: (section: Entry) => void
}

export function TeacherClassList({ teacher, selection, onSelectionDidChange }: TeacherClassListProps) {
  const { form, classList } = lang.report.filters
  // Links the section to its heading, which gives it an accessible name; a fixed id could occur
  // twice on a page.
  const headingId = useId()
  // The id names what is loaded, so that the classes of one teacher aren't taken for those of
  // another.
  const loaded = useLoaded(teacher.id, () => ReportFilterService.findSectionsByTeacher(teacher))
  return (
    <section className="class-list-ct" aria-labelledby={headingId}>
      <h3 className="classes" id={headingId}>
        {form.classesLbl}
      </h3>
      <ReportContentView loaded={loaded} failureText={classList.failed}>
        {({ data }) =>
          data.length === 0 ? (
            <p className="help-block">{classList.empty}</p>
          ) : (
            <ul className="ov-list">
              {data.map((section) => (
                <ClassListItem
                  key={section.id}
                  section={section}
                  isSelected={section.id === selection?.id}
                  onItemDidClick={onSelectionDidChange}
                />
              ))}
            </ul>
          )
        }
      </ReportContentView>
    </section>
  )
}

interface ClassListItemProps {
  section: Entry
  isSelected: boolean
  onItemDidClick: (section: Entry) => void
}

/**
 * A class that isn't selected gets undefined for `aria-current`, which leaves the attribute out
 * instead of writing "false". The explicit button type keeps a press from submitting a surrounding
 * form. The icons are hidden from screen readers because the texts and `aria-current` already say
 * the same.
 */
function ClassListItem({ section, isSelected, onItemDidClick }: ClassListItemProps) {
  return (
    <li>
      <button
        type="button"
        className="list-item"
        aria-current={isSelected || undefined}
        onClick={() => onItemDidClick(section)}
      >
        <span className="p-icon-user-group ov-muted" aria-hidden="true" />
        <span className="ov-grow ov-report-lines">
          <span className="ov-cut" title={section.title}>
            {section.title}
          </span>
          <span className="ov-muted ov-small">
            {labelled(lang.report.filters.classList.classCodeLbl, section.code)}
          </span>
        </span>
        {isSelected && <span className="p-icon-check" aria-hidden="true" />}
      </button>
    </li>
  )
}
