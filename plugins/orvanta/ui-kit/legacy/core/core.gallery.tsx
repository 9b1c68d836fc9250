/*
 * Sample card and its gallery entry, for trying the bindings of older views inside a newer React
 * screen. The card's `init` lays the caller's options over `STUDENT`, its template ties those
 * fields to markup through `bind`, and its two handlers either fire an event or write a field. The
 * gallery entry mounts the card through `LegacyViewRenderer` and passes what the card fires on to
 * the gallery's log.
 */
import { useState } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import { Combobox } from '../../elements/choices/Combobox.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyViewRenderer } from '../LegacyViewRenderer.tsx'
import { LegacyView } from './LegacyView.tsx'
import type { RecordEvent } from './ObservableRecord.ts'

/**
 * `Date.UTC` counts months from zero, so (2020, 4, 3, 12) is noon on 3 May 2020, the day that
 * `dateTime` repeats in the template; change both together.
 */
const STUDENT = {
  student: { id: 's1', firstName: 'Ada', lastName: 'Okafor' },
  name: 'Ada Okafor',
  note: 'Sits <b>in front</b>',
  tip: 'Shown at the board',
  handIn: Date.UTC(2020, 4, 3, 12),
  group: 'Red',
  groups: ['Red', 'Green', 'Blue'],
  isPresent: true,
  isLocked: false,
  look: { 'border-inline-start': '4px solid var(--ov-action)', 'padding-inline-start': '12px' },
}

/** Uses every binding. */
class StudentCard extends LegacyView {
  /**
   * Named by the `element` binding in the template. It is only declared, since an initialiser
   * would run after `init`.
   */
  declare nameDOM?: HTMLElement

  override get EVENTS() {
    return { ...super.EVENTS, GREETED: 'student:greeted' }
  }

  /**
   * Options come last and win, but only field by field: a `student` with just a `firstName`
   * replaces the whole sample student.
   */
  override init(options: object): void {
    super.init({ ...STUDENT, ...options })
  }

  /**
   * Reads the text from the drawn heading, not from the field `name`; without a heading the event
   * carries undefined.
   */
  greet(): void {
    this.trigger(this.EVENTS.GREETED, { name: this.nameDOM?.textContent })
  }

  /**
   * Goes through `set` because a plain assignment would redraw the card without firing "set",
   * which the gallery logs.
   */
  togglePresence(): void {
    this.set('isPresent', !this.get('isPresent'))
  }

  /**
   * `name` feeds both the heading and the input, and `isPresent` drives two paragraphs in opposite
   * ways, so one change shows in several places.
   */
  override _tplContent() {
    return (
      <div {...bind(this, { styles: 'look', attr: { title: 'tip' } }, { className: 'gallery-older-card' })}>
        <span {...bind(this, { avatar: 'student' }, { 'data-avatar-size': 'small' })} />
        <h3 {...bind(this, { text: 'name', element: 'nameDOM', class: { 'ov-text-muted': 'isLocked' } })} />
        <p {...bind(this, { html: 'note', visible: 'isPresent' })} />
        <p {...bind(this, { invisible: 'isPresent' })}>Absent today</p>
        <p>
          Handed in by{' '}
          <time
            {...bind(this, { dateFormat: 'handIn' }, { 'data-date-format': 'MONTH_DATE_YEAR', dateTime: '2020-05-03' })}
          />
        </p>
        <div className="form-row">
          <label htmlFor="older-name">Name</label>
          <input
            {...bind(
              this,
              { value: 'name', disabled: 'isLocked', hint: 'name-hint' },
              { id: 'older-name', className: 'form-control' },
            )}
          />
          <span className="help-block name-hint">As it stands on the register</span>
        </div>
        <label className="form-row">
          <input type="checkbox" {...bind(this, { checked: 'isLocked' })} /> Locked
        </label>
        <Combobox aria-label="Group" {...bind(this, { value: 'group', source: 'groups' })} />
        <Button text="Greet" {...bind(this, { click: 'greet' })} />
        <button
          type="button"
          {...bind(
            this,
            { events: { onClick: 'togglePresence' }, enabled: 'group', cssToggle: 'isPresent' },
            {
              className: 'ov-button',
              'data-enabled-class': 'button-secondary',
              'data-disabled-class': 'button-primary',
            },
          )}
        >
          Present or absent
        </button>
      </div>
    )
  }
}

const gallery: Gallery = {
  LegacyView: function LegacyViewSample({ log }) {
    const [isShown, setShown] = useState(true)
    // Binds to the card it is given, so a new card after "Remove" and "Show" needs its handlers
    // bound anew.
    const handleLoad = (card: StudentCard) => {
      card.bind('student:greeted', ({ name }: RecordEvent) => log('student:greeted')(name))
      // Skips `nameDOM`, whose value is a page element and not data of the student.
      card.bind('set', ({ field, value }: RecordEvent) => field !== 'nameDOM' && log('set')(field, value))
    }
    return (
      <>
        {isShown && <LegacyViewRenderer controller={StudentCard} onComponentDidLoad={handleLoad} />}
        <Button text={isShown ? 'Remove' : 'Show'} action={() => setShown(!isShown)} />
      </>
    )
  },
}

export default gallery
