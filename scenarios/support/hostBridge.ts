/*
 * Gives its window a `greet` function that sends a text to the host.
 */
import { connectHost } from '#host/page/index.ts'
import type { TestEvents, TestMessages } from './hostHarness.ts'

const host = connectHost<TestMessages, TestEvents>()
Object.assign(window, { greet: (text: string) => host.send('greeting', text) })
