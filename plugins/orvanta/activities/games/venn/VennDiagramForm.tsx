/*
 * Edits the Venn diagram's sections as separate tables over one blob. Each table reads its own
 * section from the blob, and a change rebuilds all the sections and writes them back together. The
 * title isn't part of the rows: it travels to its cell through a context, which lets the column
 * config stay the same while the title changes.
 */
import { createContext, useContext, useMemo, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { DatasetTextField } from '../../builder/fields/textCells.tsx'
import type { CellProps, DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { DatasetGrid } from '../../builder/forms/DatasetGrid.tsx'
import { withCell } from '../../builder/forms/datasetRows.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'
import type { DatasetCell } from '../../document/LearningActivity.ts'
import { readSections, SECTION_NAMES, writeSections } from './vennSections.ts'

const SectionTitle = createContext({ title: '', onChange: (_title: string) => {} })

/** Three tables, whose rows are stored in one. */
export default function VennDiagramForm(form: FormProps) {
  return (
    <TemplateForm {...form}>
      {SECTION_NAMES.map((name, index) => (
        <SectionTable key={name} form={form} index={index} />
      ))}
    </TemplateForm>
  )
}

function SectionTable({ form, index }: { form: FormProps; index: number }) {
  const name = SECTION_NAMES[index]!
  // Kept between renders, so that the grid gets the same config object until the name changes.
  const config = useMemo(() => getConfig(name), [name])
  const latest = useRef(form)
  // Refreshed on each render, so that a callback made earlier still finds the newest blob in
  // change.
  latest.current = form
  const { title, items } = readSections(form.blob)[index]!

  /** From the blob as it is by then: a picture comes later. */
  function change(edit: (rows: DatasetCell[][]) => DatasetCell[][], newTitle?: string): void {
    const { blob, onChange } = latest.current
    const sections = readSections(blob).map(({ title, items }) => ({ title, cells: items.map(({ cell }) => cell) }))
    const own = sections[index]!
    // The grid works with rows of three cells, of which just the third is stored. A row without it
    // is kept as an empty cell.
    const cells = edit(toRows(own.cells)).map((row) => row[2] ?? {})
    // An emptied title is stored as such, since `??` falls back to the old one only when no title
    // was passed.
    onChange(writeSections(sections.with(index, { title: newTitle ?? own.title, cells })))
  }

  function handleRequest(_: unknown, pathSuffix: string): void {
    // The row number is the second part between dots: a suffix like x.2.y means row 2.
    const row = Number(pathSuffix.split('.')[1])
    // The cell is looked up again when the picture arrives, so text typed in the meantime is kept.
    form.onRequestImage((image) => change((rows) => withCell(rows, row, 2, { ...rows[row]?.[2], image })))
  }

  // Problems name rows of the stored table, the grid counts its own. If this section holds the
  // stored rows 4 and 5, a problem at 5 moves to 1, and one from another section gets -1.
  const problems = form.problems.map((problem) => ({
    ...problem,
    row: items.findIndex(({ row }) => row === problem.row),
  }))
  return (
    <section aria-label={lang.activity.builder.templates.venn[name]}>
      <SectionTitle value={{ title, onChange: (typed) => change((rows) => rows, typed) }}>
        <DatasetGrid
          {...{ config, problems }}
          value={toRows(items.map(({ cell }) => cell))}
          onChange={(rows) => change(() => rows)}
          onRequest={handleRequest}
        />
      </SectionTitle>
    </section>
  )
}

/**
 * Two empty cells go before the item, so that it lands in the third column of the config.
 */
const toRows = (cells: DatasetCell[]) => cells.map((cell) => [{}, {}, cell])

/** A section has one title, which is typed in its first row. */
function TitleCell(cell: CellProps) {
  const { title, onChange } = useContext(SectionTitle)
  // Rows below the first show nothing in the title column.
  if (cell.row > 0) return null
  return <DatasetTextField {...cell} value={{ text: title }} onChange={({ text }) => onChange(text ?? '')} />
}

function getConfig(name: (typeof SECTION_NAMES)[number]): DatasetConfig {
  const texts = lang.activity.builder.templates.venn
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.VENN_DIAGRAM.TEXT.CHARACTER_LIMIT.MAX
  return {
    columns: [
      { title: texts[`${name}Title`], type: 'text', characterLimit, Cell: TitleCell },
      { type: 'relationship' },
      { title: texts[`${name}Items`], type: 'textAndImage', characterLimit },
    ],
  }
}
