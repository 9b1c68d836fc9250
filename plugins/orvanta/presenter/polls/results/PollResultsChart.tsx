/*
 * Draws counted answers with recharts, as a pie or as bars. The outer component decides on the
 * legend and hands the same columns to one of the two drawings; without a legend, a hidden
 * sentence says the counts. Both drawings convert their columns in the same way and share one
 * tooltip. The legend and the bars' axis ask the same functions about crowding and length, so a
 * label that is cut on the axis is whole in the legend.
 */
import clsx from 'clsx'
import { Bar, BarChart, CartesianGrid, LabelList, Pie, PieChart, Tooltip, XAxis, YAxis } from 'recharts'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { labelled } from '#foundation/locale/labelled.ts'
import { type Column, sayColumns } from '../service/countAnswers.ts'
import type { ResultsViewProps } from './PollResultsList.tsx'

/** Labels that would run into each other stand aslant, and the longest are cut: the legend has them whole. */
const ROOM_FOR_LABELS = 60
/**
 * A label of 8 characters stays whole. One of 9 keeps its first 7 and gets an ellipsis, which
 * makes 8 again.
 */
const LONGEST_LABEL = 8

const FILLING = { responsive: true, className: 'ov-poll-chart__drawing' }

/** The answers as a pie or as bars, with a legend where the drawing doesn't say all. */
function PollResultsChart({ kind, ...props }: ResultsViewProps & { kind: 'pie' | 'bars' }) {
  const { columns, showNames } = props
  // The pie leaves out answers nobody gave, and on a small screen the labels of the rest, so it
  // needs the legend in any case. Bars need it for the names, or when a label is really cut:
  // crowded labels that are all short are only slanted.
  const hasLegend = kind === 'pie' || showNames || (areCrowded(columns) && columns.some(({ label }) => isLong(label)))
  return (
    <div className="ov-poll-chart" data-role={kind === 'pie' ? 'pollPie' : 'pollBar'}>
      {kind === 'pie' ? <PollResultsPieChart {...props} /> : <PollResultsBarChart {...props} />}
      {hasLegend ? (
        <ul className="ov-poll-chart__legend">
          {columns.map(({ id, label, count, color, names }) => (
            <li key={id}>
              <i style={{ background: color }} /> {labelled(label, <b className="ov-num">{count}</b>)}
              {showNames && <small>{names.join(', ')}</small>}
            </li>
          ))}
        </ul>
      ) : (
        <p className="ov-hidden-label">{sayColumns(columns)}</p>
      )}
    </div>
  )
}

export default PollResultsChart

/** Shares are those of the students who have answered. */
function PollResultsPieChart({ columns, showNames }: ResultsViewProps) {
  const isNarrow = useMediaQuery(MEDIA_QUERIES.SMALL)
  // Recharts gives the share as a fraction, and the percent style multiplies it by 100: 3 of 4
  // answers are 0.75 and read 75%. The angles from 90 to -270 lay the slices clockwise from the
  // top.
  const share = new Intl.NumberFormat(formatLocale(), { style: 'percent' })
  return (
    <PieChart {...FILLING}>
      <Pie
        data={toData(columns.filter(({ count }) => count > 0))}
        dataKey="count"
        nameKey="label"
        outerRadius="72%"
        labelLine={false}
        startAngle={90}
        endAngle={-270}
        isAnimationActive={false}
        // On a phone the legend alone has room for the answers.
        label={({ name, percent = 0 }) => (isNarrow ? '' : `${name} - `) + share.format(percent)}
      />
      <Tooltip
        isAnimationActive={false}
        content={({ payload }) => <Voters column={payload[0]?.payload} showNames={showNames} />}
      />
    </PieChart>
  )
}

function PollResultsBarChart({ columns, showNames }: ResultsViewProps) {
  const isCrowded = areCrowded(columns)
  // These are spread after the axis's own props, so the height of 96 replaces 64 and makes room
  // for the slanted text.
  const aslant = {
    angle: -45,
    textAnchor: 'end',
    height: 96,
    tickFormatter: shorten,
  } as const
  // The class name has to repeat the one in FILLING, since the later prop replaces it. An interval
  // of 0 makes the axis show every label, where recharts would otherwise drop some that collide.
  // The least bar size of 2 leaves a stub for an answer with no votes.
  return (
    <BarChart
      {...FILLING}
      className={clsx(FILLING.className, isCrowded && 'mod-crowded')}
      data={toData(columns)}
      margin={{ top: 48, right: 8, bottom: 8, left: isCrowded ? 16 : 0 }}
    >
      <CartesianGrid vertical={false} />
      <XAxis dataKey="label" interval={0} tickLine={false} height={64} {...(isCrowded && aslant)} />
      <YAxis allowDecimals={false} axisLine={false} tickLine={false} width={40} domain={[0, 'dataMax']} />
      <Tooltip
        cursor={false}
        isAnimationActive={false}
        content={({ payload }) => <Voters column={payload[0]?.payload} showNames={showNames} />}
      />
      <Bar dataKey="count" maxBarSize={140} minPointSize={2} radius={[8, 8, 0, 0]} isAnimationActive={false}>
        <LabelList dataKey="count" position="top" offset={10} className="ov-poll-chart__count" />
      </Bar>
    </BarChart>
  )
}

function areCrowded(columns: readonly Column[]): boolean {
  // The longest label stands for all of them. Six labels of up to 10 characters make 60 and still
  // fit; with one of 11 they make 66 and are crowded. Without columns the product is NaN, which is
  // not greater, so nothing is crowded.
  return Math.max(...columns.map(({ label }) => label.length)) * columns.length > ROOM_FOR_LABELS
}

const isLong = (label: string) => label.length > LONGEST_LABEL
const shorten = (label: string) => (isLong(label) ? `${label.slice(0, LONGEST_LABEL - 1)}…` : label)

function Voters({ column, showNames }: { column?: Column; showNames: boolean }) {
  // The tooltip's payload is empty while no bar or slice is pointed at.
  if (!column) return null
  return (
    <div className="ov-poll-chart__tooltip">
      <b>{labelled(column.label, column.count)}</b>
      {showNames && column.names.join('\n')}
    </div>
  )
}

/** The library would put the ids on its elements. */
function toData(columns: readonly Column[]) {
  // The other fields stay on each item, which is why the tooltip can read its payload as a column.
  // Recharts takes the colour of a bar or slice from the item's fill.
  return columns.map(({ id: _, ...column }) => ({ ...column, fill: column.color }))
}
