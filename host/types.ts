/** What the shell may ask of the desktop host. `host/main` serves it in Node.js, `host/page` inside the shell's pages. */

export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export interface Rect extends Point, Size {}

/** What remains visible of a window without a frame. Coordinates count from the window's corner. */
export type Shape = Array<
  | { circle: [centreX: number, centreY: number, radius: number] }
  /** The upper half of a circle. */
  | { dome: [centreX: number, base: number, radius: number] }
  | { rect: Rect; radius?: number }
>

/**
 * Which services a page may call. Main decides it when the window opens and checks it at every call:
 * `shell` are the shell's own pages, `offline` and `whiteboard` the local copy of the web application. The others come
 * from the tenant: `session` the page of the running class session, `provider` a sign-in page, and `online` the web
 * application, which shares no values and events with the rest.
 */
export type PageKind = 'shell' | 'offline' | 'whiteboard' | 'session' | 'provider' | 'online'

/** Names of messages or events with the types of their arguments. */
export type Table = { [name: string]: unknown[] }

export interface WindowOptions extends Partial<Rect> {
  kind: PageKind
  /** Script file that runs before the page's own scripts. */
  bridge?: string
  /** Origins that the bridge serves besides the application's own files, for example the tenant's. */
  bridgeOrigins?: string[]
  title?: string
  center?: boolean
  /** Opened without being shown. */
  hidden?: boolean
  frame?: boolean
  alwaysOnTop?: boolean
  skipTaskbar?: boolean
  focusable?: boolean
  /** Shown round or cut out instead of see-through. */
  shape?: Shape
  backgroundColor?: string
}

/** One window as main and pages alike see it. Reading is immediate; on a page, changes show at once and travel to main. */
export interface ManagedWindow {
  readonly id: string
  isVisible(): boolean
  isAlwaysOnTop(): boolean
  getBounds(): Rect
  /** Where it belongs, also while it stands elsewhere because the window manager has pushed it. */
  getHome(): Home
  setBounds(bounds: Partial<Rect>, animate?: boolean): void
  setShape(shape: Shape | null): void
  setSkipTaskbar(skip: boolean): void
  /** Keeps this part of the screen as it looks now until `thaw`, so that the window can change unseen. */
  freeze(area: Rect): void
  thaw(): void
  center(): void
  show(): void
  hide(): void
  restore(): void
  focus(): void
  /** Gives the keyboard back to the program that had it before the window. */
  blur(): void
  close(): void
  /** However it has closed. Its page answers nothing any more. */
  onClosed(listener: () => void): void
}

/** Values that all processes share. The last write wins. */
export interface SharedData {
  get(key: string): unknown
  set(key: string, value: unknown): void
}

/** Events that reach every listener of every process, in the order of registration. */
export interface Emitter<Events extends Table> {
  on<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void
  once<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void
  off<Name extends keyof Events>(name: Name, listener: (...args: Events[Name]) => void): void
  emit<Name extends keyof Events>(name: Name, ...args: Events[Name]): void
}

/** The application's windows by id, its shared data and its event emitter: the same in main and in every page. */
export interface WindowManager<Events extends Table, Window extends ManagedWindow = ManagedWindow> {
  get(id: string): Window | undefined
  all(): Window[]
  readonly shared: SharedData
  readonly events: Emitter<Events>
  readonly screen: Screen
}

export interface Display {
  /** Stays the same wherever the display is arranged, and in every resolution. */
  id: string
  bounds: Rect
  /** What task bars leave free. */
  workArea: Rect
  scaleFactor: number
  /** Where it begins in real pixels, if the system has told: beside a display of another density that isn't its place scaled. */
  corner?: Point
}

/** The place that was chosen for a window, with the display that showed it there, as that was then. */
export interface Home {
  place: Rect
  display?: Display
}

export interface Screen {
  primary(): Display
  /** The primary one first. */
  displays(): readonly Display[]
  /** The display that shows the most of what lies there, else the primary one. */
  displayOf(place: Rect): Display
}

/** Flags of the main process that pages read. */
export interface Flags {
  forceQuit?: boolean
  changingUrl?: boolean
  isRTL: boolean
}

export interface AppInfo {
  version: string
  releaseTag?: string
  platform: 'win32' | 'darwin' | 'linux'
  arch: string
  execPath: string
  /** The system's language, for example "de-DE". */
  locale: string
  machineId: string
  isDevelopment: boolean
  paths: Record<PathName, string>
}

export type PathName = 'appData' | 'userData' | 'documents' | 'temp' | 'app'

export interface FileFilter {
  name: string
  extensions: string[]
}

/** An HTTP sign-in that a server or proxy asks of one of the shell's windows, or of main for the wheel. */
export interface SignInChallenge {
  id: string
  windowId: string
  source: 'server' | 'proxy'
  origin: string
  realm: string
}

export interface HttpRequest {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE' | 'HEAD'
  url: string
  headers?: Record<string, string>
  /** Sent as JSON. */
  json?: unknown
  /** Sent as a multipart form; a file is read from its path while it is sent. */
  form?: Record<string, string | { path: string; fileName?: string; contentType?: string }>
  body?: string | Uint8Array
  /** 20 seconds if nothing else is said; large files need more. */
  timeoutMs?: number
  /** Somebody waits who can type a user name and password for a server or proxy that wants them. */
  asksUser?: boolean
  /** Fails when the server leads to another one, whose answer isn't for whoever asks. */
  staysAtServer?: boolean
}

export interface HttpResponse {
  status: number
  headers: Record<string, string>
  /** Parsed when the answer is JSON, else its text. */
  body: unknown
}
