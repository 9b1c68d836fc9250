/*
 * Draws the body of the event form and holds no state of its own: the parts read the
 * PlannerEventForm they are given and hand changes back through its methods. Those that read the
 * form are MobX observers, so a change to its observable state draws them again. An event with a
 * selected assignment counts as a delivery, whose title can't be typed, whose end is labelled as
 * due, and which offers neither sharing nor the all-day choice. Faults come from the form too and
 * are shown at the field they belong to.
 */
import '../planner.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { ErrorBlock, Icon } from '#classes/class-page/shell/blocks.tsx'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { LONGEST_EVENT_TITLE, PLANNED_TIME } from '#tenant-server/contract/planner.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { DatePicker, type DatePickerProps } from '#ui-kit/pickers/dates/DatePicker.tsx'
import type { PlannerEventForm } from '../PlannerEventForm.tsx'
import type { ClassChoice } from './classChoices.ts'
import { RepetitionFields } from './RepetitionFields.tsx'

interface FormProps {
  form: PlannerEventForm
}

/** The body of the event form. */
export const EventFields = observer(function EventFields({ form }: FormProps) {
  const { label } = lang.drive.details.actions.event
  const { faults, _assignmentSelected: isDelivery } = form
  // The element bound as `detailsDOM` is hidden rather than left out while this is no delivery, so
  // that the binding keeps its element when an assignment is chosen or taken away. Repetition
  // changes are partial and therefore go through `repeat`, not `set`.
  return (
    <>
      <TextField
        name="title"
        label={label.title}
        autoComplete="off"
        maxLength={LONGEST_EVENT_TITLE}
        disabled={isDelivery}
        value={form.shownTitle}
        error={faults.title}
        onChange={(title) => form.set('title', title)}
      />
      <ClassField form={form} />
      <AttachedItem form={form} />
      <Times form={form} />
      {!isDelivery && (
        <Tick checked={form.shareChecked} onChange={(isOn) => form.set('shareChecked', isOn)}>
          {label.share}
        </Tick>
      )}
      {form.isRepeatEvent && (
        <RepetitionFields value={form.repetition} error={faults.until} onChange={(changes) => form.repeat(changes)} />
      )}
      <div hidden={!isDelivery} {...bind(form, { element: 'detailsDOM' })} />
      {form.showDelete && (
        <Button wrapperCls="caution" icon="p-icon-trash-o" text={label.deleteEvent} action={() => form.deleteEvent()} />
      )}
    </>
  )
})

/**
 * Lets the user choose a class, and says why there may be none: a failed load, with a button to
 * try again, or the missing student roster as long as no class is selected. The list is busy until
 * the classes are there, but a failure ends that too, as it would otherwise seem to go on loading
 * beside the error.
 */
const ClassField = observer(function ClassField({ form }: FormProps) {
  const texts = lang.drive.details.actions.event
  const { classes, selectedClass, classesFailure } = form
  return (
    <Field label={texts.label.class} error={form.faults.class}>
      {(control) => (
        <>
          <DropdownList
            {...control}
            data={classes}
            textField="title"
            valueField="id"
            value={selectedClass?.id ?? null}
            busy={!form.hasClasses && !classesFailure}
            disabled={form.hideClasses || form.isClassFixed}
            onChange={(choice) => form.chooseClass(choice as ClassChoice)}
          />
          {classesFailure && (
            <div>
              <ErrorBlock>{classesFailure}</ErrorBlock>
              <Button text={lang.core.loadFailure.retry} action={() => form.loadClasses()} />
            </div>
          )}
          {!selectedClass && form._noStudentRosterClasses && (
            <p className="help-block">{lang.core.errors.noStudentRoster}</p>
          )}
          {selectedClass?.teacherGenerated && (
            <p className="help-block">
              {texts.teacherGeneratedWarning + lang.drive.actions.event.teacherGeneratedAssignmentWarning}
            </p>
          )}
        </>
      )}
    </Field>
  )
})

/**
 * Offers to attach an item, once the classes are there, or shows the one that is attached. An item
 * is either detachable or read-only; a read-only one gets a link in place of the detach button,
 * provided that the form has an event.
 */
const AttachedItem = observer(function AttachedItem({ form }: FormProps) {
  const { label } = lang.drive.details.actions.event
  const { attached, event } = form
  if (!attached) {
    return (
      <Button icon="p-icon-paperclip" text={label.attach} disabled={!form.hasClasses} action={() => form.browse()} />
    )
  }
  const { objectId, objectType, name, isProtected, isReadOnly } = attached
  // A protected item gives `false` here. The `||` below then leads to its Drive page, as it does
  // when builderRouteOf finds no route.
  const itemRoute = !isProtected && builderRouteOf({ id: objectId, objectId, objectType })
  // A delivery leads to its scores, whatever kind of item it delivers; only without one does the
  // item itself open.
  const link = form.deliveryId
    ? { text: label.score, route: `/${ROUTES.SCORE_ASSIGNMENT}/${form.deliveryId}` }
    : { text: lang.drive.details.actions.open, route: itemRoute || `/${ROUTES.DRIVE_PAGE}/itemId=${objectId}` }
  return (
    <div className={clsx('ov-event-form__item ov-row', colorOf(objectType))}>
      <span className={iconOf(objectType)} aria-hidden />
      <bdi className="ov-cut ov-grow" title={name}>
        {name}
      </bdi>
      {isProtected && <Icon name="lock" />}
      {!isReadOnly && <IconButton icon="p-icon-times" label={label.detach} onClick={() => form.attach(undefined)} />}
      {isReadOnly && event && (
        <a className="button button-tertiary" href={`#!${link.route}`}>
          {link.text}
        </a>
      )}
    </div>
  )
})

/**
 * Shows one day picker, or a start and an end. The tick reflects `form.isAllDay`, while the choice
 * of pickers goes by `form.times.isAllDay`, so the two must not be swapped without a look at the
 * form. findTimeFaults reports a missing day under `start`, which is why the day picker shows that
 * fault.
 */
const Times = observer(function Times({ form }: FormProps) {
  const { label } = lang.drive.details.actions.event
  const { faults, _assignmentSelected: isDelivery } = form
  const moveStart = (start: number | null) => form.moveStart(start)
  return (
    <>
      {!isDelivery && (
        <Tick checked={form.isAllDay} onChange={(isOn) => form.set('isAllDay', isOn)}>
          {label.allDay}
        </Tick>
      )}
      {form.times.isAllDay ? (
        <TimeField
          key="day"
          label={label.day}
          error={faults.start}
          value={form.allDayDateValue}
          onChange={(day) => form.moveDay(day)}
        />
      ) : (
        <>
          <TimeField time label={label.start} error={faults.start} value={form.start} onChange={moveStart} />
          <TimeField
            time
            label={isDelivery ? label.due : label.end}
            error={faults.end}
            value={form.end}
            onChange={(end) => form.moveEnd(end)}
          />
        </>
      )}
    </>
  )
})

/**
 * The given props are spread after PLANNED_TIME and so win over it. `error` is taken out first,
 * because it belongs to the block below and not to the picker.
 */
function TimeField({ error, ...picker }: DatePickerProps & { error?: string }) {
  return (
    <div className="form-row">
      <DatePicker {...PLANNED_TIME} {...picker} />
      {error && <ErrorBlock>{error}</ErrorBlock>}
    </div>
  )
}
