import { memo } from 'react'
import { LARGEST } from './InstrumentActionBase.ts'

/** In card pixels. */
export const INCH = 96
export const CENTIMETRE = INCH / 2.54

const UNITS = {
  metric: { unit: CENTIMETRE, parts: 10, markOf: (part: number) => (part % 10 === 0 ? 14 : part % 5 === 0 ? 10 : 6) },
  // The more often a mark's place can be halved, the longer it is.
  standard: { unit: INCH, parts: 16, markOf: (part: number) => 5 + 2.5 * Math.log2(part % 16 ? part & -part : 16) },
}

interface ScaleProps {
  kind: keyof typeof UNITS
  length: number
  /** The marks stand on the edge; otherwise they hang from it. */
  isStanding?: boolean
  /** Numbers end here, where an instrument gets too narrow for them. */
  numberedLength?: number
  transform?: string
}

/** Millimetres or sixteenths of an inch, along the x axis from its origin. */
export const Scale = memo(function Scale(props: ScaleProps) {
  const { kind, length, isStanding, numberedLength = length - 6, transform } = props
  const { unit, parts, markOf } = UNITS[kind]
  const placeOf = (units: number) => Number((units * unit).toFixed(2))
  const countUpTo = (end: number, step: number) =>
    Array.from({ length: Math.min(end, LARGEST) / step + 1e-6 }, (_, index) => index + 1)
  const marks = countUpTo(length, unit / parts).map(
    (part) => `M${placeOf(part / parts)} 0v${markOf(part) * (isStanding ? -1 : 1)}`,
  )
  return (
    <g className={`ov-instrument__scale mod-${kind}`} transform={transform}>
      <path d={marks.join('')} />
      {countUpTo(numberedLength, unit).map((whole) => (
        <text key={whole} x={placeOf(whole)} y={isStanding ? -18 : 26}>
          {whole}
        </text>
      ))}
    </g>
  )
})
