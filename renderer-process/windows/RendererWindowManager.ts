// Kept for its names: nothing in the product uses this file.

import { host } from '../host.ts'

/** Through this module pages reach the windows: the application's window manager and the controllers of single windows. */
export const windowManager = host.windows
export { WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
export { BuilderWindow } from './builder/BuilderWindow.ts'
export { OrvantaWindow } from './orvanta/OrvantaWindow.ts'
