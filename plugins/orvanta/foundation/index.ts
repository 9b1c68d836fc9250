export { type Bridge, DesktopBridge } from './hosts/DesktopBridge.ts'
export type { ShellDesktop } from './hosts/ShellDesktop.ts'
