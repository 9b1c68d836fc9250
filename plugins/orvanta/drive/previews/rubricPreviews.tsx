/*
 * Shows the criteria of a rubric, either in the drive's tabs or as a full table. The tabbed
 * preview hands its item to `RubricCriteriaGrid`, which picks one of the two texts of each
 * criterion, sorts the rows and draws them read-only. The full preview draws nothing itself but
 * loads the shared rubric table when it is needed. In both, `UserContext.isStudent()` decides
 * whether the teacher's text is offered.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { PreviewProps } from './PreviewItem.ts'
import { PreviewMessage } from './PreviewMessage.tsx'
import { previewParts } from './previewParts.ts'
import { tabbedPreview } from './tabbedPreview.tsx'
import { viewOf } from './viewOf.tsx'

interface Rubric {
  criteriaList?: { sortSequence?: number; teacherText?: string; studentText?: string; maxPoints?: number }[]
}

type CriteriaText = 'teacherText' | 'studentText'

/**
 * Each call of `viewOf` makes a new class, so both are made once here and shared by all rubric
 * previews.
 */
const TeacherCriteria = viewOf((props: PreviewProps<Rubric>) => <RubricCriteriaGrid {...props} field="teacherText" />)
const StudentCriteria = viewOf((props: PreviewProps<Rubric>) => <RubricCriteriaGrid {...props} field="studentText" />)

/**
 * A full preview opens on tab 1, the students' criteria. A student has only tab 0, and the strip
 * then falls back to it.
 */
export const DriveRubricPreview = tabbedPreview<Rubric>({
  tabs: ({ rubricCriteriaLbl, rubricStudentCriteriaLbl }) =>
    UserContext.isStudent()
      ? [{ name: rubricCriteriaLbl, content: StudentCriteria, spriteCssClass: 'studentRubricPreview' }]
      : [
          { name: rubricCriteriaLbl, content: TeacherCriteria },
          { name: rubricStudentCriteriaLbl, content: StudentCriteria },
        ],
  fullTab: 1,
  // This is a function so that the role is read when the preview is drawn, not when the module
  // loads.
  className: () => (UserContext.isStudent() ? 'student-rubric-preview' : 'teacher-rubric-preview'),
})

/** The criteria that have a text for this reader, in their order. */
function RubricCriteriaGrid({ itemData, field }: PreviewProps<Rubric> & { field: CriteriaText }) {
  const { rubric, details } = lang.drive
  // `toSorted` leaves the item's own list alone. A criterion without a sequence counts as 0, and
  // equal ones keep their order.
  const rows = (itemData.criteriaList ?? [])
    .toSorted((one, other) => (one.sortSequence ?? 0) - (other.sortSequence ?? 0))
    .map(({ [field]: text = '', maxPoints }, place) => {
      // A teacher's text stays markup only if it contains `img` or `src`, be it inside a word;
      // `<b>Ideas</b>` becomes `Ideas`. The default does not replace null, hence the second
      // fallback below.
      const isMarkup = field === 'studentText' || /img|src/.test(text)
      return { place, isMarkup, maxPoints, text: isMarkup ? text : TextUtils.get(text ?? '') }
    })
    .filter(({ text }) => text)
  const { empty } = details.preview
  // This also holds for a rubric that has criteria, but none with a text for this reader.
  if (rows.length === 0)
    return (
      <PreviewMessage
        icon="p-icon-table"
        text={field === 'studentText' ? empty.studentCriteria : empty.teacherCriteria}
      />
    )
  return (
    <table className="ov-preview-table">
      <thead>
        <tr>
          <th>{rubric.criteria}</th>
          <th>{rubric.maxPoints}</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ place, text, isMarkup, maxPoints }) => (
          <tr key={place}>
            <td>{isMarkup ? <SanitizedHtml isBlock text={text} /> : text}</td>
            <td className="ov-num">{maxPoints}</td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}

interface RubricFullPreviewProps {
  wrapperCls?: string
  /** The rubric, or the details that hold it. */
  itemData?: object
  data?: { driveEntry?: object }
}

export function RubricFullPreview({ wrapperCls = '', data, itemData }: RubricFullPreviewProps) {
  // The drive entry wins over the item. With neither, only the empty wrapper is drawn.
  const rubric = data?.driveEntry ?? itemData
  const visibleViews = UserContext.isStudent() ? ['student'] : ['teacher', 'student']
  return (
    <div className={wrapperCls}>
      {rubric && <Bundle load={previewParts.rubricTable} props={{ rubric, visibleViews, editable: false }} />}
    </div>
  )
}
