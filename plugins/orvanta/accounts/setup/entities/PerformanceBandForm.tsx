/*
 * Edits a set of performance bands, held in the form's item from the highest band to the lowest.
 * Typing, adding and removing all go through setBands, where joinBands derives each upper bound
 * from the band above before the item changes. The faults are worked out afresh from the item
 * whenever they are asked for: they decide whether the set is sound at any time, but are shown
 * only after an attempt to submit.
 */
import { Fragment, type ReactNode } from 'react'
import { ErrorBlock } from '#classes/class-page/shell/blocks.tsx'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { readStoredNumber } from '#foundation/locale/readNumber.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { BandSet, Named, PerformanceBand } from '#tenant-server/contract/setup.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { NumberField } from '#ui-kit/elements/inputs/NumberField.tsx'
import { GradeLevelPicker } from '#ui-kit/pickers/plain/plainPickers.tsx'
import { type BandFault, findBandFaults, joinBands, MOST_BANDS } from './bandRules.ts'
import { ConfigurationForm } from './ConfigurationForm.tsx'

type Bands = Pick<BandSet, 'id' | 'apiType' | 'title' | 'gradeLevels' | 'performanceBands'>

/**
 * The upper bound of 0 is only a filler: the band must pass through joinBands, which sets the real
 * one. The id is made here because the rows use it as their React key.
 */
const newBand = (gradeMin: number): PerformanceBand => ({
  id: generateHouseId(false),
  label: '',
  gradeMin,
  gradeMax: 0,
})

/** Makes or changes a set of bands. Only the bounds between them are entered, so that no gap can come about. */
export class PerformanceBandForm extends ConfigurationForm<Bands> {
  protected get title(): string {
    const { tree, bands } = this.lang.config
    return this.isNew ? tree.newPerformanceBand : bands.editTitle
  }

  protected async complete(item: Partial<Bands> & Pick<Bands, 'id' | 'apiType'>): Promise<Bands> {
    // A new set starts as 80 to 100, 60 to 80 and 0 to 60. The item is spread last, so the title,
    // grades and bands of an existing set replace these defaults.
    return { title: '', gradeLevels: [], performanceBands: joinBands([80, 60, 0].map(newBand)), ...item }
  }

  protected isSound(): boolean {
    return this.faults.length === 0
  }

  protected _fields(): ReactNode {
    const texts = this.lang.config.bands
    const { title, gradeLevels, performanceBands: bands } = this.item
    const faults = this.wasSubmitted ? this.faults : []
    // One band fault is shown at a time, the first in the order label, order, cover. A faulty
    // title is reported at its own field instead.
    const bandFault = faults.find((fault) => fault !== 'title')
    return (
      <>
        <TextField
          label={texts.title}
          maxLength={100}
          value={title}
          error={faults.includes('title') ? texts.validation.title : undefined}
          onChange={(text) => this.change({ title: text })}
        />
        <Field label={texts.gradeLevels}>
          {(control) => (
            <GradeLevelPicker
              {...control}
              placeholder={texts.allGrades}
              value={gradeLevels}
              onChange={(chosen) => this.change({ gradeLevels: chosen as Named[] })}
            />
          )}
        </Field>
        <fieldset className="ov-setup-group ov-stack">
          <legend>{texts.bands}</legend>
          <p className="help-block">{texts.hint}</p>
          <div className="ov-setup-bands">
            {[texts.label, texts.from, texts.to, ''].map((heading) => (
              <span key={heading} className="ov-class-label" aria-hidden>
                {heading}
              </span>
            ))}
            {bands.map((band, place) => this.renderBand(band, place))}
          </div>
          {bandFault && <ErrorBlock>{texts.validation[bandFault]}</ErrorBlock>}
          <div>
            <Button
              icon="p-icon-plus"
              text={texts.add}
              disabled={bands.length >= MOST_BANDS}
              repeats
              action={() => this.addBand()}
            />
          </div>
        </fieldset>
      </>
    )
  }

  private get faults(): BandFault[] {
    return findBandFaults(this.item.title, this.item.performanceBands)
  }

  /**
   * Every change to the bands must come through here, or neighbouring bounds drift apart. Raising
   * the lower bound of one band raises the upper bound of the next; removing the first band
   * stretches the second up to 100, and removing the last stretches the one above it down to 0.
   */
  private setBands(bands: PerformanceBand[]): void {
    this.change({ performanceBands: joinBands(bands) })
  }

  /** It takes the lower half of the lowest. */
  private addBand(): void {
    const bands = this.item.performanceBands
    const lowest = bands.at(-1)!
    // A lowest band of 0 to 60 becomes 30 to 60, followed by a new one of 0 to 30. Halves are
    // rounded up: 0 to 15 splits at 8. There must be at least one band, which the disabled remove
    // button of a single row preserves.
    this.setBands([...bands.slice(0, -1), { ...lowest, gradeMin: Math.ceil(lowest.gradeMax / 2) }, newBand(0)])
  }

  /**
   * The lower bound of the last row is read-only because joinBands would set it back to 0 anyway.
   * The upper bound is plain text, being derived from the row above.
   */
  private renderBand(band: PerformanceBand, place: number): ReactNode {
    const texts = this.lang.config.bands
    const bands = this.item.performanceBands
    const change = (changes: Partial<PerformanceBand>) => this.setBands(bands.with(place, { ...band, ...changes }))
    // NaN stands for a bound that is empty or can't be read, and is shown as an empty field. No
    // comparison with NaN holds, so findBandFaults reports an order fault and the set is not sound
    // until a number is typed.
    const stored = (bound: number) => (Number.isNaN(bound) ? '' : String(bound))
    return (
      <Fragment key={band.id}>
        <input
          className="form-control"
          dir="auto"
          maxLength={100}
          aria-label={stringFormat(texts.labelOf, place + 1)}
          value={band.label}
          onChange={({ target }) => change({ label: target.value })}
        />
        <NumberField
          inputMode="decimal"
          aria-label={stringFormat(texts.fromOf, place + 1)}
          readOnly={place === bands.length - 1}
          value={stored(band.gradeMin)}
          onChange={(typed) => change({ gradeMin: readStoredNumber(typed) ?? Number.NaN })}
        />
        <span className="ov-num">{formatNumber(stored(band.gradeMax))}</span>
        <IconButton
          icon="p-icon-trash-o"
          label={stringFormat(texts.remove, place + 1)}
          disabled={bands.length === 1}
          onClick={() => this.setBands(bands.toSpliced(place, 1))}
        />
      </Fragment>
    )
  }
}
