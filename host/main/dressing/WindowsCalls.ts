import type { Rect } from '../../types.ts'

/** A window of any program, by the number that Windows gives it. */
export type Handle = number

/** The calls of Windows that dress windows and take pictures. All places count in real pixels. */
export interface WindowsCalls extends Calls {
  /** All windows that stand on the desktop, seen or not, from the front to the back. */
  all(): Handle[]
  processOf(window: Handle): number
  /** Nothing for a window that has closed meanwhile. */
  placeOf(window: Handle): Rect | undefined
  titleOf(window: Handle): string
  /** All that are lit. */
  displays(): Rect[]
  /** The first display. */
  screen(): Rect
  /** What task bars leave of it. */
  workArea(): Rect
}

/** Fails where the package or its part for this system isn't installed. */
export async function openWindowsCalls(): Promise<WindowsCalls> {
  const { default: koffi } = await import('koffi')
  const calls = Object.fromEntries(
    Object.entries(signatures).flatMap(([file, functions]) => {
      const library = koffi.load(file)
      return Object.entries(functions).map(([name, [result, ...parameters]]) => [
        name,
        library.func('__stdcall', name, result!, parameters),
      ])
    }),
  ) as unknown as Calls
  // Otherwise Windows would tell this program the places as on a screen of single density.
  calls.SetThreadDpiAwarenessContext(-4)
  return {
    ...calls,
    all() {
      const found = new Set<Handle>()
      // The order may change meanwhile, and a window come a second time.
      for (let next = calls.FindWindowExW(0, 0, null, null); next && !found.has(next); ) {
        found.add(next)
        next = calls.FindWindowExW(0, next, null, null)
      }
      return [...found]
    },
    processOf(window) {
      const answer = Buffer.alloc(4)
      calls.GetWindowThreadProcessId(window, answer)
      return answer.readUInt32LE()
    },
    placeOf(window) {
      const corners = Buffer.alloc(16)
      return calls.GetWindowRect(window, corners) ? readCorners(corners) : undefined
    },
    titleOf(window) {
      const text = Buffer.alloc(1024)
      const length = calls.GetWindowTextW(window, text, text.length / 2)
      return text.toString('utf16le', 0, length * 2)
    },
    displays() {
      const found: Rect[] = []
      const device = Buffer.alloc(840)
      device.writeUInt32LE(device.length)
      for (let index = 0; calls.EnumDisplayDevicesW(null, index, device, 0); index++) {
        const mode = Buffer.alloc(220)
        mode.writeUInt16LE(mode.length, 68)
        const isLit = (device.readUInt32LE(324) & 1) !== 0
        if (isLit && calls.EnumDisplaySettingsW(device.subarray(4, 68), currentMode, mode))
          found.push({
            x: mode.readInt32LE(76),
            y: mode.readInt32LE(80),
            width: mode.readUInt32LE(172),
            height: mode.readUInt32LE(176),
          })
      }
      return found
    },
    screen: () => ({ x: 0, y: 0, width: calls.GetSystemMetrics(0), height: calls.GetSystemMetrics(1) }),
    workArea() {
      const corners = Buffer.alloc(16)
      calls.SystemParametersInfoW(0x30, 0, corners, 0)
      return readCorners(corners)
    },
  }
}

const currentMode = 0xffffffff

/** As Windows writes them: left, top, right and bottom. */
export function readCorners(corners: Buffer): Rect {
  const x = corners.readInt32LE(0)
  const y = corners.readInt32LE(4)
  return { x, y, width: corners.readInt32LE(8) - x, height: corners.readInt32LE(12) - y }
}

/** Whatever isn't 0 means yes. */
type Answer = number

interface Calls {
  FindWindowExW(parent: Handle, after: Handle, kind: string | null, title: string | null): Handle
  GetWindowThreadProcessId(window: Handle, process: Buffer | null): number
  GetWindowRect(window: Handle, corners: Buffer): Answer
  GetWindowTextW(window: Handle, text: Buffer, length: number): number
  GetWindowLongW(window: Handle, which: number): number
  SetWindowLongW(window: Handle, which: number, value: number): number
  SetWindowPos(
    window: Handle,
    after: Handle,
    x: number,
    y: number,
    width: number,
    height: number,
    flags: number,
  ): Answer
  ShowWindow(window: Handle, how: number): Answer
  IsWindow(window: Handle): Answer
  IsWindowVisible(window: Handle): Answer
  IsIconic(window: Handle): Answer
  GetForegroundWindow(): Handle
  SetForegroundWindow(window: Handle): Answer
  AttachThreadInput(thread: number, other: number, attach: boolean): Answer
  GetCurrentThreadId(): number
  /** The window owns the region from then on. */
  SetWindowRgn(window: Handle, region: Handle, redraw: boolean): number
  GetWindowRgnBox(window: Handle, corners: Buffer): number
  ExtCreateRegion(transform: null, size: number, data: Buffer): Handle
  SetThreadDpiAwarenessContext(context: number): number
  EnumDisplayDevicesW(device: null, index: number, answer: Buffer, flags: number): Answer
  EnumDisplaySettingsW(device: Buffer, which: number, answer: Buffer): Answer
  GetSystemMetrics(which: number): number
  SystemParametersInfoW(which: number, number: number, answer: Buffer, flags: number): Answer
  GetDC(window: Handle): Handle
  ReleaseDC(window: Handle, context: Handle): number
  PrintWindow(window: Handle, context: Handle, flags: number): Answer
  CreateCompatibleDC(context: Handle): Handle
  CreateCompatibleBitmap(context: Handle, width: number, height: number): Handle
  SelectObject(context: Handle, object: Handle): Handle
  BitBlt(
    to: Handle,
    x: number,
    y: number,
    width: number,
    height: number,
    from: Handle,
    fromX: number,
    fromY: number,
    operation: number,
  ): Answer
  GetDIBits(
    context: Handle,
    bitmap: Handle,
    start: number,
    lines: number,
    pixels: Buffer,
    format: Buffer,
    colors: number,
  ): number
  DeleteObject(object: Handle): Answer
  DeleteDC(context: Handle): Answer
  DwmGetWindowAttribute(window: Handle, which: number, answer: Buffer, size: number): number
}

const handle = 'intptr_t'
/** Its bits may lie beyond the one byte of a `bool`. */
const answer = 'int32'

/** For each file of Windows its functions: the type of the result, then those of the parameters. */
const signatures: Record<string, Partial<Record<keyof Calls, string[]>>> = {
  'user32.dll': {
    FindWindowExW: [handle, handle, handle, 'str16', 'str16'],
    GetWindowThreadProcessId: ['uint32', handle, 'void *'],
    GetWindowRect: [answer, handle, 'void *'],
    GetWindowTextW: ['int', handle, 'void *', 'int'],
    GetWindowLongW: ['int32', handle, 'int'],
    SetWindowLongW: ['int32', handle, 'int', 'int32'],
    SetWindowPos: [answer, handle, handle, 'int', 'int', 'int', 'int', 'uint32'],
    ShowWindow: [answer, handle, 'int'],
    IsWindow: [answer, handle],
    IsWindowVisible: [answer, handle],
    IsIconic: [answer, handle],
    GetForegroundWindow: [handle],
    SetForegroundWindow: [answer, handle],
    AttachThreadInput: [answer, 'uint32', 'uint32', 'bool'],
    SetWindowRgn: ['int', handle, handle, 'bool'],
    GetWindowRgnBox: ['int', handle, 'void *'],
    SetThreadDpiAwarenessContext: [handle, handle],
    EnumDisplayDevicesW: [answer, 'void *', 'uint32', 'void *', 'uint32'],
    EnumDisplaySettingsW: [answer, 'void *', 'uint32', 'void *'],
    GetSystemMetrics: ['int', 'int'],
    SystemParametersInfoW: [answer, 'uint32', 'uint32', 'void *', 'uint32'],
    GetDC: [handle, handle],
    ReleaseDC: ['int', handle, handle],
    PrintWindow: [answer, handle, handle, 'uint32'],
  },
  'kernel32.dll': { GetCurrentThreadId: ['uint32'] },
  'gdi32.dll': {
    ExtCreateRegion: [handle, 'void *', 'uint32', 'void *'],
    CreateCompatibleDC: [handle, handle],
    CreateCompatibleBitmap: [handle, handle, 'int', 'int'],
    SelectObject: [handle, handle, handle],
    BitBlt: [answer, handle, 'int', 'int', 'int', 'int', handle, 'int', 'int', 'uint32'],
    GetDIBits: ['int', handle, handle, 'uint32', 'uint32', 'void *', 'void *', 'uint32'],
    DeleteObject: [answer, handle],
    DeleteDC: [answer, handle],
  },
  'dwmapi.dll': { DwmGetWindowAttribute: ['int32', handle, 'uint32', 'void *', 'uint32'] },
}
