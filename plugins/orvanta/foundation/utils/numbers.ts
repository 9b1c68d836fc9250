/** Fails unless the value is a finite number. */
export function forceReal(value: unknown, message?: string): true {
  if (typeof value === 'number' && Number.isFinite(value)) return true
  throw new Error(message ?? `${value} must be a number.`)
}

export function forceRealSequence(values: readonly unknown[], message?: string): true {
  for (const value of values) forceReal(value, message)
  return true
}

export function forceRealRange(record: object, message?: string): true {
  return forceRealSequence(Object.values(record), message)
}

/** Whether two numbers lie no further apart than the tolerance, 0.001 unless one is given. */
export function equiv(a: number, b: number, tolerance?: number): boolean {
  const allowed = tolerance || 0.001
  forceRealSequence([a, b, allowed])
  return Math.abs(a - b) <= allowed
}

export function reciprocal(value: number, decimals?: number): number {
  forceReal(value)
  return decimals ? Number((1 / value).toFixed(decimals)) : 1 / value
}

export function sum(values: readonly number[]): number {
  forceRealSequence(values)
  return values.reduce((total, value) => total + value)
}

export function product(values: readonly number[]): number {
  forceRealSequence(values)
  return values.reduce((total, value) => total * value)
}

/** Rounds to a power of ten: -2 gives hundredths, 2 gives hundreds. */
export const round = byPowerOfTen(Math.round)
export const floor = byPowerOfTen(Math.floor)
export const ceil = byPowerOfTen(Math.ceil)

/** Shifts the decimal text instead of multiplying, so that 1.005 isn't already 1.00499… when it is rounded. */
function byPowerOfTen(rounding: (value: number) => number) {
  return (value: number, exponent?: number): number => {
    const places = Number(exponent ?? 0)
    if (places === 0) return rounding(value)
    if (!Number.isInteger(places)) return Number.NaN
    return shift(rounding(shift(Number(value), -places)), places)
  }
}

function shift(value: number, places: number): number {
  const [mantissa, exponent = '0'] = String(value).split('e')
  return Number(`${mantissa}e${Number(exponent) + places}`)
}
