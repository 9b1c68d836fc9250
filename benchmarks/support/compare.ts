/** Has all sides measured in turns, so that they meet the same machine. */
export async function inTurns<Side extends string, Result>(
  rounds: number,
  sides: Record<Side, () => Result | Promise<Result>>,
): Promise<Record<Side, Result[]>> {
  const names = Object.keys(sides) as Side[]
  const results = Object.fromEntries(names.map((name) => [name, [] as Result[]])) as Record<Side, Result[]>
  for (let round = 0; round < rounds; round++) {
    // None always goes first.
    for (const name of round % 2 ? names.toReversed() : names) results[name].push(await sides[name]())
  }
  return results
}

/** Times our way and the bare one in turns and gives the middle time of each in ms. */
export async function timeInTurns(
  rounds: number,
  ours: () => unknown,
  bare: () => unknown,
): Promise<{ ours: number; bare: number }> {
  const times = await inTurns(rounds, { ours: () => time(ours), bare: () => time(bare) })
  return { ours: median(times.ours), bare: median(times.bare) }
}

async function time(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

export function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}

/** Prints how many times as much ours takes; the run fails above `atMost`. */
export function report(
  name: string,
  { ours, bare }: { ours: number; bare: number },
  atMost?: number,
  unit = 'ms',
): void {
  const ratio = ours / bare
  const bound = atMost === undefined ? '' : `, at most ${atMost}`
  console.log(
    `${name}: ${ours.toPrecision(3)} ${unit}, bare ${bare.toPrecision(3)} ${unit}: ${ratio.toFixed(2)} times${bound}`,
  )
  if (atMost !== undefined && !(ratio <= atMost)) process.exitCode = 1
}
