/** Resolves when the host's page has loaded the next time. */
export function loaded(page: { onLoaded(hear: () => void): void }): Promise<void> {
  return new Promise((resolve) => page.onLoaded(resolve))
}
