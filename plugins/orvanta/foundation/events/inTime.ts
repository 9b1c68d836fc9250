/** What some work gives, or nothing if that takes longer than so many milliseconds. It goes on all the same. */
export const inTime = <Outcome>(work: Promise<Outcome>, patience: number): Promise<Outcome | undefined> =>
  Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, patience))])
