import type {
  AppInfo,
  FileFilter,
  Flags,
  HttpRequest,
  HttpResponse,
  ManagedWindow,
  PageKind,
  Rect,
  SignInChallenge,
  Size,
  Table,
  WindowManager,
  WindowOptions,
} from '../types.ts'

/** The desktop host as the main process uses it. */
export interface MainHost<Messages extends Table, Events extends Table> {
  readonly app: App
  readonly windows: MainWindowManager<Messages, Events>
  readonly messages: MessageHub<Messages>
  readonly services: ServiceRegistry
  readonly dialogs: Dialogs & {
    /** The next one begins in the user's documents, not where the last one has ended. */
    forgetFolder(): void
    /** Takes back what is asked over that window, as if the user had closed it. */
    dismiss(parent: string): void
  }
  readonly system: System
  readonly net: Net
  readonly cookies: Cookies
  readonly signIn: SignInChallenges
  readonly capture: Capture
}

export interface App {
  readonly info: AppInfo
  readonly flags: Flags
  /** Changes a flag and tells every page. */
  setFlag<Name extends keyof Flags>(name: Name, value: Flags[Name]): void
  /** The arguments that the user gave, without runtime, script and host switches. */
  readonly launchArgs: string[]
  /**
   * True for the one running instance; later ones hand over their arguments and their working folder, and get false. One
   * that is about to end is waited for.
   */
  requestSingleInstance(onLater: (args: string[], workingFolder: string) => void): Promise<boolean>
  /** Starts the browser that carries the windows. Until they can open there is time to do something else `meanwhile`. */
  ready(meanwhile?: () => Promise<unknown>): Promise<void>
  /** The operating system asks for a file (macOS). */
  onOpenFile(listener: (path: string) => void): void
  /** Every quit is announced to these listeners in order; `hold` stops it until `quit` is called again. */
  onBeforeQuit(listener: (quit: { hold(): void }) => void): void
  onAllWindowsClosed(listener: () => void): void
  quit(): void
  /** Resolves when all windows are gone and the browser has ended. */
  readonly ended: Promise<void>
}

export interface MainWindowManager<Messages extends Table, Events extends Table>
  extends WindowManager<Events, HostWindow<Messages>> {
  /** Opens a window under its id; a second open finds the existing one. */
  open(id: string, url: string, options: WindowOptions): Promise<HostWindow<Messages>>
}

export interface HostWindow<Messages extends Table> extends ManagedWindow {
  /** It has been closed, and its page is on its way out. */
  readonly isClosing: boolean
  readonly page: HostPage<Messages>
  /** The user's close; return false to keep the window. */
  onClose(decide: () => boolean): void
}

export interface HostPage<Messages extends Table> {
  readonly windowId: string
  readonly kind: PageKind
  url(): string
  load(url: string): Promise<void>
  reload(): Promise<void>
  /** Runs a script in the page and gives its result. */
  evaluate<Result>(script: string): Promise<Result>
  /** Ends what the page is busy with and never would, if need be with the page: until then the browser doesn't close it. */
  interrupt(): void
  send<Name extends keyof Messages>(name: Name, ...args: Messages[Name]): void
  onLoaded(listener: () => void): void
  /** The next completed navigation, within the page too. */
  onceNavigated(listener: (url: string) => void): void
  /** A page asks for a new window: `allow` opens it as a pop-up, `deny` does nothing. */
  onNewWindow(decide: (url: string) => 'allow' | 'deny'): void
  /** A page that guards its unloading: `allow` leaves it, `cancel` stays. Nobody is asked. */
  onUnload(decide: () => 'allow' | 'cancel'): void
  /** The page's next download goes into this folder, under its suggested name. */
  saveNextDownloadTo(folder: string): void
  /** Downloads an address, also when its server would have the page show it. */
  download(url: string): Promise<void>
  onDownload(listener: (download: { fileName: string; path: string; state: 'completed' | 'canceled' }) => void): void
  print(): Promise<void>
  toPdf(): Promise<Uint8Array>
}

export interface MessageHub<Messages extends Table> {
  /** Only pages of the named kinds are heard; without them every page but those of the kind `online`. */
  on<Name extends keyof Messages>(
    name: Name,
    listener: (sender: HostPage<Messages>, ...args: Messages[Name]) => void,
    kinds?: PageKind[],
  ): void
}

/** The page that calls a service. */
export type ServiceCaller = Pick<HostPage<Table>, 'windowId' | 'kind'>

/** Typed asynchronous services that pages call in main. */
export interface ServiceRegistry {
  /** `serve` is asked once for each page; only pages of the named kinds reach the service. */
  provide<Service extends object>(name: string, kinds: PageKind[], serve: (caller: ServiceCaller) => Service): void
}

export interface MessageOptions {
  parent?: string
  title: string
  message: string
  buttons: string[]
  /** The index of the button that the dialog is about; the last one without it. */
  act?: number
  /** Comes by itself, so that the keyboard stays where the user is typing. */
  isUnasked?: boolean
}

export interface Dialogs {
  /** The index of the pressed button, -1 when the dialog was closed. */
  message(options: MessageOptions): Promise<number>
  error(title: string, message: string): Promise<void>
  openFile(options: { parent?: string; filters: FileFilter[]; defaultPath?: string }): Promise<string | undefined>
  saveFile(options: { parent?: string; filters: FileFilter[]; defaultPath: string }): Promise<string | undefined>
  openFolder(options: { parent?: string; title: string }): Promise<string | undefined>
}

export interface System {
  /** Hands an http, https or mailto address to the system's browser; others are refused and logged. */
  openExternal(url: string): void
  openFolder(path: string): void
  /** Shows a file in the program that the user has chosen for its kind. */
  openFile(path: string): void
  /** Runs a program without a shell. */
  run(program: string, args: string[]): Promise<{ code: number; stdout: string; stderr: string }>
  notify(notice: { title: string; message: string }): void
}

export interface Net {
  /** A request with the cookies of the browser profile; the cookies that it sets are the pages' too. */
  request(request: HttpRequest): Promise<HttpResponse>
  /** `onProgress` hears the share that has come, where the server tells the whole. */
  download(url: string, file: string, onProgress?: (share: number) => void): Promise<unknown>
}

export interface Cookies {
  get(url: string): Promise<Array<{ name: string; value: string }>>
  /** Signs the pages of the address out: forgets the cookies that end with the browser. Its site still knows the computer. */
  clearSession(url: string): Promise<void>
  /** Signs whoever was there out everywhere but at the address's own site. */
  clearOtherSites(url: string): Promise<void>
}

export interface SignInChallenges {
  on(listener: (challenge: SignInChallenge) => void): void
  answer(id: string, username: string, password: string): void
  cancel(id: string): void
}

export interface CaptureSource {
  id: string
  name: string
  kind: 'screen' | 'window'
  /** PNG data URL; empty when the source can't be seen. */
  thumbnail: string
  /** Which of the displays a recorder takes, by its place among them; the first without it. */
  display?: number
}

export interface Capture {
  /** Those of all programs, with thumbnails that fit into the size. */
  windows(thumbnail: Size): Promise<CaptureSource[]>
  /** One still picture of a source, as PNG data URL. */
  frame(sourceId: string, area?: Rect): Promise<string>
  /** Opens a page of ours that may record the source, or the microphone alone. */
  openRecorder(url: string, source?: CaptureSource): Promise<RecorderPage>
}

/** A page in a browser of its own. Its script puts the object `recorder` into the page and reports by `tellMain`. */
export interface RecorderPage {
  call(method: string, ...args: unknown[]): Promise<unknown>
  onTold(listener: (report: unknown) => void): void
  close(): Promise<void>
  readonly ended: Promise<void>
}
