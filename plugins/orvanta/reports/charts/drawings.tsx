/*
 * Draws the pie, line and bar charts of the reports with recharts. The line and bar charts take
 * the same series, which `toPoints` turns into one row for each `x`, and share `Axes` for the
 * grid, the labels and the tooltip. The pie takes its slices directly, with texts and colours
 * ready made.
 */
import {
  Bar,
  BarChart,
  CartesianGrid,
  Line,
  LineChart,
  Pie,
  PieChart,
  Tooltip,
  usePlotArea,
  XAxis,
  YAxis,
} from 'recharts'
import { labelled } from '#foundation/locale/labelled.ts'

export interface Slice {
  label: string
  value: number
  color: string
  outline: string
  /** Stands outside the slice. */
  text: string
  tooltip: string
}

export interface Series {
  id: string
  label: string
  color: string
  /** The pattern of its line, for those who can't tell the colours apart. */
  dashes?: string
  /**
   * Series are joined by position, so the n-th value of each must belong to the same `x`.
   */
  values: { x: string; y: number }[]
}

interface SeriesProps {
  /** All have the same `x`. */
  series: readonly Series[]
  tickFormat: (x: string) => string
  tooltipDate: (x: string) => string
}

/**
 * The keyboard layer is off because `ReportCharts` hides the drawings from screen readers, and
 * nothing hidden should take the focus.
 */
const FILLING = { responsive: true, accessibilityLayer: false, className: 'ov-report-chart__drawing' }
const MARGIN = { top: 25, right: 32, bottom: 0, left: 0 }

/**
 * The angles run from 90 down to -270, a full turn of 360 degrees, so the first slice starts at
 * the top and the rest follow clockwise.
 */
export function PieDrawing({ slices }: { slices: readonly Slice[] }) {
  return (
    <PieChart {...FILLING} margin={{ top: 20, right: 20, bottom: 20, left: 20 }}>
      <Pie
        data={slices.map((slice) => ({ ...slice, fill: slice.color, stroke: slice.outline }))}
        dataKey="value"
        nameKey="label"
        outerRadius="82%"
        startAngle={90}
        endAngle={-270}
        rootTabIndex={-1}
        labelLine={false}
        isAnimationActive={false}
        label={({ index }) => slices[index]?.text}
      />
      <Tooltip
        isAnimationActive={false}
        content={({ payload }) =>
          payload[0] && <p className="ov-report-chart__tooltip">{payload[0].payload.tooltip}</p>
        }
      />
    </PieChart>
  )
}

/**
 * Each line reads the key `y0`, `y1` and so on that `toPoints` gave its series, so both must go
 * through the series in the same order. The inset keeps the first and last points off the edges.
 */
export function LineDrawing(props: SeriesProps) {
  return (
    <LineChart {...FILLING} data={toPoints(props.series)} margin={MARGIN}>
      <Axes {...props} inset={48} />
      {props.series.map(({ id, color, dashes }, place) => (
        <Line
          key={id}
          dataKey={`y${place}`}
          stroke={color}
          strokeWidth={3}
          strokeDasharray={dashes}
          dot={{ r: 3, fill: color, strokeDasharray: 'none' }}
          isAnimationActive={false}
        />
      ))}
    </LineChart>
  )
}

/**
 * Uses the same keys as the lines, but needs no inset, as bars stand in the middle of their own
 * band.
 */
export function BarDrawing(props: SeriesProps) {
  return (
    <BarChart {...FILLING} data={toPoints(props.series)} margin={MARGIN}>
      <Axes {...props} />
      {props.series.map(({ id, color }, place) => (
        <Bar
          key={id}
          dataKey={`y${place}`}
          fill={color}
          maxBarSize={64}
          radius={[4, 4, 0, 0]}
          isAnimationActive={false}
        />
      ))}
    </BarChart>
  )
}

/** In pixels: the longest month in the size of the labels. */
const LONGEST_WORD = 80

/**
 * Has to be rendered inside a chart, since `usePlotArea` reads the size from it.
 */
function Axes({ series, tickFormat, tooltipDate, inset = 0 }: SeriesProps & { inset?: number }) {
  // The width for each point: 960 pixels for 12 points give 80, just enough for broken labels,
  // while 13 points give about 74 and some labels may be left out. Before the size is known the
  // room is 0, and the 1 avoids dividing by zero.
  const room = (usePlotArea()?.width ?? 0) / (series[0]?.values.length || 1)
  // Each point has its label where that can be broken into lines, else only as many as fit beside each other.
  const isBroken = room >= LONGEST_WORD
  return (
    <>
      <CartesianGrid vertical={false} />
      <XAxis
        dataKey="x"
        padding={{ left: inset, right: inset }}
        tickFormatter={tickFormat}
        tickLine={false}
        tickMargin={8}
        minTickGap={16}
        {...(isBroken && { interval: 0, tick: { width: room - 8, style: { fontSize: 'var(--ov-text-s)' } } })}
        height={isBroken ? 56 : 40}
      />
      <YAxis allowDecimals={false} axisLine={false} tickLine={false} width={48} />
      <Tooltip
        isAnimationActive={false}
        content={({ label }) =>
          label !== undefined && (
            <p className="ov-report-chart__tooltip">
              <b>{tooltipDate(String(label))}</b>
              {series.map(({ id, label: name, values }) => (
                <span key={id}>{labelled(name, values.find(({ x }) => x === label)?.y)}</span>
              ))}
            </p>
          )
        }
      />
    </>
  )
}

/**
 * Values of 3 and 5 at the same `x` become one row with `y0: 3` and `y1: 5`. Keys go by place
 * because recharts would read a dot in an id as a path. The first series sets the rows: without
 * one there are none, and a shorter series leaves gaps.
 */
function toPoints(series: readonly Series[]) {
  return (series[0]?.values ?? []).map(({ x }, index) => ({
    x,
    ...Object.fromEntries(series.map(({ values }, place) => [`y${place}`, values[index]?.y])),
  }))
}
