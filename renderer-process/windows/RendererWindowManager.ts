import { host } from '../host.ts'

/** Through this module pages reach the windows: the application's window manager and the controllers of single windows. */
export const windowManager = host.windows
export { BuilderWindow } from './builder/BuilderWindow.ts'
export { OrvantaWindow } from './orvanta/OrvantaWindow.ts'
export { WheelWindow } from './wheel/WheelWindow.ts'
