interface OneRun<Args extends unknown[], Result> {
  (...args: Args): Promise<Result>
  /** The outcome of the work that is under way. */
  running?: Promise<Result>
}

/** For work that must not be done twice at the same time: whoever asks while it is under way gets the same outcome. */
export function oneRun<Args extends unknown[], Result>(work: (...args: Args) => Promise<Result>): OneRun<Args, Result> {
  const ask: OneRun<Args, Result> = (...args) => {
    ask.running ??= work(...args).finally(() => {
      ask.running = undefined
    })
    return ask.running
  }
  return ask
}
