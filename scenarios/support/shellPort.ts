import type { Page } from 'playwright-core'
import type { Messages } from '#common/shell/messages.ts'
import type { FromPage, HostPort } from '#host/wire.ts'

declare const desktopHostPort: HostPort

/** Tells main something, as a page of the shell does. */
export function send<Name extends keyof Messages>(page: Page, name: Name, ...args: Messages[Name]): Promise<void> {
  return write(page, { type: 'message', name, args })
}

/** Tells another page something, which main passes on. */
export function sendTo<Name extends keyof Messages>(
  page: Page,
  to: string,
  name: Name,
  ...args: Messages[Name]
): Promise<void> {
  return write(page, { type: 'message', name, args, to })
}

/** Calls one of main's services and waits for no answer. */
export function call(page: Page, service: string, method: string, ...args: unknown[]): Promise<void> {
  return write(page, { type: 'call', call: -1, service, method, args })
}

/** The arguments of the next message of this name that reaches the page. */
export function hear(page: Page, name: keyof Messages): Promise<unknown[]> {
  return page.evaluate(
    (name) =>
      new Promise<unknown[]>((resolve) =>
        desktopHostPort.listen((text) => {
          const message = JSON.parse(text)
          if (message.name === name) resolve(message.args)
        }),
      ),
    name,
  )
}

function write(page: Page, message: FromPage): Promise<void> {
  return page.evaluate((text) => desktopHostPort.send(text), JSON.stringify(message))
}
