import { endPrograms, ProgramFailure } from './programs.mjs'

/** Names a step of the work while it runs, then tells how long it took.
 * @template Result
 * @param {string} name
 * @param {() => Promise<Result>} work
 * @returns {Promise<Result>} */
export async function step(name, work) {
  const began = performance.now()
  console.log(`  ${name} …`)
  try {
    const result = await work()
    console.log(`✓ ${name} (${((performance.now() - began) / 1000).toFixed(1)} s)`)
    return result
  } catch (error) {
    console.log(`✗ ${name}`)
    throw error
  }
}

/** Waits for all of the works, so that one failure doesn't hide another.
 * @param {Promise<unknown>[]} works */
export async function sideBySide(works) {
  const failures = (await Promise.allSettled(works)).flatMap((work) =>
    work.status === 'rejected' ? [work.reason] : [],
  )
  if (failures.length) throw new AggregateError(failures)
}

/** Does a command's work, tells its failures in their own words, and leaves no program behind, however it ends.
 * @param {() => Promise<void>} work */
export async function command(work) {
  /** @type {Promise<void>} */
  const stopped = new Promise((resolve) => {
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => resolve())
    // npm hands its signals to the shell in between, which ends without passing them on.
    const parent = process.ppid
    const watch = () => process.ppid !== parent && resolve()
    if (process.env.npm_lifecycle_event) setInterval(watch, 200).unref()
  })
  try {
    await Promise.race([work(), stopped.then(() => (process.exitCode ??= 130))])
  } catch (error) {
    for (const failure of error instanceof AggregateError ? error.errors : [error]) tell(failure)
    process.exitCode = 1
  }
  await endPrograms()
  process.exit()
}

/** @param {unknown} failure */
function tell(failure) {
  if (failure instanceof ProgramFailure) console.error(failure.output)
  console.error(`✗ ${failure instanceof Error ? failure.message : failure}`)
}
