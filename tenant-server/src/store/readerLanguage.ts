import { AsyncLocalStorage } from 'node:async_hooks'

/** The language of the page whose request is being answered. Lists by name follow its alphabet. */
export const readerLanguage = new AsyncLocalStorage<string | undefined>()
