import { invokeRuntime } from './actions/invokeRuntime.ts'
import * as runtime from './actions/runtime.ts'

/** The vocabulary of what components do while a lesson is presented. */
export const ComponentRuntime = { ...runtime, invokeRuntime }
