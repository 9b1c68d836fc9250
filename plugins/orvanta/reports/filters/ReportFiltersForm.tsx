/*
 * Draws the form in which a report's filters are edited. The fields read the `FiltersStore` and
 * write straight back to it, and each part is an observer, so it renders again when what it reads
 * changes. The kind of report decides between comparison fields for platform usage and class
 * fields for the others, and permissions decide which of these are offered. Nothing leaves the
 * form until the done button passes `toFilters()` to `onApply`.
 */
import { observer } from 'mobx-react-lite'
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { createDateRangeLabel } from '../model/dateRanges.ts'
import { offeredDimensions, offersField } from '../model/permissions.ts'
import { REPORT_CONSTANTS, type ReportKind } from '../model/REPORT_CONSTANTS.ts'
import type { ReportDateRange, ReportFilters } from '../model/ReportFilters.ts'
import { HelpMark } from '../page/HelpMark.tsx'
import { ReportFilterService } from '../services/ReportFilterService.ts'
import { chosen, type FiltersStore } from './FiltersStore.ts'
import { ReportCombobox } from './ReportCombobox.tsx'
import { ReportDateRangePicker } from './ReportDatePicker.tsx'
import { ReportMultiselect } from './ReportMultiselect.tsx'
import { TeacherClassList } from './TeacherClassList.tsx'
import './filters.css'

const { FIELD_NAMES } = REPORT_CONSTANTS

interface FieldsProps {
  form: FiltersStore
  reportType: ReportKind
}

interface ReportFiltersFormProps extends FieldsProps {
  onApply: (filters: ReportFilters) => void
  onCancel: () => void
}

export const ReportFiltersForm = observer(function ReportFiltersForm(props: ReportFiltersFormProps) {
  const { form, reportType, onApply, onCancel } = props
  // Read during the render so that the observer tracks it. Read only inside the `enabled`
  // callback, it might not cause the button to be updated.
  const { isComplete } = form
  const { done, cancel } = lang.report.filters.btns
  return (
    <PanelContainer
      title={lang.report.header.filters}
      actions={[
        { text: done, action: 'DONE', icon: 'p-icon-check', enabled: () => isComplete },
        { text: cancel, action: 'CANCEL' },
      ]}
      onActionDidClick={(_, { action }) => (action === 'DONE' ? onApply(form.toFilters()) : onCancel())}
    >
      <RangeFields form={form} reportType={reportType} />
      {reportType === 'platformUsage' ? (
        <UsageFields form={form} />
      ) : (
        <ClassFields form={form} reportType={reportType} />
      )}
    </PanelContainer>
  )
})

/**
 * Date fields appear only for a custom range; a named one shows its dates as text. The comparison
 * follows the same split, but only for platform usage. The custom comparison is spread into the
 * picker as `start` and `end`, which is why the store offers it as a span.
 */
const RangeFields = observer(function RangeFields({ form, reportType }: FieldsProps) {
  const { header, filters } = lang.report
  const { rangeName, dateRange, comparison } = form
  const isCustom = rangeName === 'CUSTOM_DATE_RANGE'
  return (
    <>
      <div className="ov-report-range">
        <Field label={filters.form.dateRangeLbl} hint={isCustom ? undefined : dateRange.label}>
          {(named) => (
            <DropdownList
              {...named}
              data={ReportFilterService.getDateRanges()}
              valueField="name"
              textField="text"
              value={rangeName}
              onSelect={(range) => form.chooseRange((range as ReportDateRange).name!)}
            />
          )}
        </Field>
        <HelpMark title={header.daterange.popover.title}>{header.daterange.popover.content}</HelpMark>
      </div>
      {isCustom && (
        <fieldset aria-label={filters.form.dateRangeLbl}>
          <ReportDateRangePicker
            start={dateRange.start}
            end={dateRange.end}
            onStartDidChange={form.handleStartDateDidChange}
            onEndDidChange={form.handleEndDateDidChange}
          />
        </fieldset>
      )}
      {reportType === 'platformUsage' && (
        <fieldset>
          <legend>{header.comparedWithTooltip}</legend>
          {isCustom ? (
            <ReportDateRangePicker
              {...comparison}
              onStartDidChange={form.handleCompareStartDateDidChange}
              onEndDidChange={form.handleCompareEndDateDidChange}
            />
          ) : (
            <p className="help-block">{createDateRangeLabel(comparison.start, comparison.end)}</p>
          )}
        </fieldset>
      )}
    </>
  )
})

/** Who may not choose a teacher sees their own classes. */
const ClassFields = observer(function ClassFields({ form, reportType }: FieldsProps) {
  const choosesTeacher = offersField(reportType, FIELD_NAMES.TEACHER)
  const choosesClass = offersField(reportType, FIELD_NAMES.CLASS_CODE)
  // Decides how a class is chosen. With a teacher entry the classes are listed; with only typed
  // text, say "An", `chosen` gives undefined and the class is searched by its code instead. A user
  // who can't choose a teacher always gets an object here, so the list is shown and the search by
  // code isn't.
  const teacher = choosesTeacher ? chosen(form.teacher) : { id: UserStore.user?.globalId ?? '' }
  const { section } = form
  return (
    <>
      {choosesTeacher && <ReportCombobox kind="teacher" value={form.teacher} onChange={form.setTeacher} />}
      {!choosesClass && <ClassDenied />}
      {choosesClass && teacher && (
        <TeacherClassList teacher={teacher} selection={chosen(section)} onSelectionDidChange={form.setSection} />
      )}
      {choosesClass && !teacher && <ReportCombobox kind="section" value={section} onChange={form.setSection} />}
      {choosesClass && reportType === 'performance' && (
        <ReportCombobox kind="course" value={form.course} onChange={form.setCourse} />
      )}
    </>
  )
})

/**
 * Picks what usage is compared by, then the entries to compare. `compareBy` puts the "all" option
 * in the list at once, so the form is complete as soon as a tick is set.
 */
const UsageFields = observer(function UsageFields({ form }: Pick<FieldsProps, 'form'>) {
  const texts = lang.report.filters.form
  // Gives the ticks a group name that no other form on the page shares.
  const group = useId()
  const { compareUsageBy } = form
  const dimensions = offeredDimensions()
  // Without this a user who is offered no dimension would see an empty fieldset and could never
  // complete the form.
  if (!dimensions.length) return <ClassDenied />
  // The multiselect is keyed by the dimension, so another tick mounts a new one. Its typed text
  // and found entries belong to one search method and mustn't be carried over to the next.
  return (
    <>
      <fieldset className="ov-report-dimensions">
        <legend>{texts.compareUsageByLbl}</legend>
        {dimensions.map((dimension) => (
          <Tick
            key={dimension}
            group={group}
            checked={dimension === compareUsageBy}
            onChange={() => form.compareBy(dimension)}
          >
            {texts.compareUsageByOptions[dimension]}
          </Tick>
        ))}
      </fieldset>
      {compareUsageBy && (
        <ReportMultiselect
          key={compareUsageBy}
          dimension={compareUsageBy}
          value={form.idList}
          onSelectionDidChange={form.setIdList}
        />
      )}
    </>
  )
})

/**
 * Stands in for the fields that a permission withholds and names that permission. Class fields and
 * usage fields share it.
 */
function ClassDenied() {
  const { names } = lang.config.permissions
  return <p className="alert">{stringFormat(lang.report.filters.form.classDenied, names.REPORT_FILTER_CLASS)}</p>
}
