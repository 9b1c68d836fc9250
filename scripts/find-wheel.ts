import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import { connectTestControls } from '#host/testing.ts'

/** The wheel's page of the shell that keeps its data in this folder and runs with `HOST_TEST=1`. */
export async function findWheel(data: string): Promise<Page> {
  const shell = await chromium.connectOverCDP(await connectTestControls(data).browserAddress())
  for (;;) {
    const page = shell
      .contexts()
      .flatMap((context) => context.pages())
      .find((page) => page.url().includes('/wheel.html'))
    if (page) return page
    await wait(50)
  }
}
