import type { IncomingHttpHeaders } from 'node:http'
import type { z } from 'zod'
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import type { Session } from '../auth/sessions.ts'
import type { Tries } from '../auth/Tries.ts'
import type { User } from '../auth/users.ts'
import type { Bus } from '../bus/Bus.ts'
import type { Log } from '../Log.ts'
import type { Mailer } from '../mail/mailer.ts'
import type { FetchOutside } from '../outside/fetchOutside.ts'
import type { Converters } from '../resources/conversions/programs.ts'
import type { DriveSources } from '../resources/drive/outside/DriveSources.ts'
import type { FileStore, ReceivedFile } from '../resources/files/FileStore.ts'
import type { Jobs } from '../resources/jobs/Jobs.ts'
import type { OfferedDownloads } from '../resources/marketplace/downloadLinks.ts'
import type { PaymentSettings } from '../resources/marketplace/payment/PaymentService.ts'
import type { RecaptchaSettings, SignUpKind } from '../resources/registration/RegistrationSettings.ts'
import type { AdfsProvider, SignInProvider } from '../resources/signInProviders/SignInProvider.ts'
import type { Vault } from '../secrets/Vault.ts'
import type { Store } from '../store/Store.ts'
import type { CookieOptions } from './cookies.ts'
import type { Fields, Read } from './readFields.ts'
import type { UploadRule } from './readUpload.ts'

/**
 * Who may call a route: everybody, whoever is signed in, one kind of user, or the holders of a permission
 * or of any in a list.
 * "session" also lets in those who still have to accept the terms.
 */
export type Access =
  'public' | 'session' | 'signed-in' | 'staff' | 'student' | PermissionCode | readonly PermissionCode[]

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
export type RoutePath = `${Method} /${string}`

type ParamNames<Path> = Path extends `${string}/:${infer Name}/${infer Rest}`
  ? Name | ParamNames<`/${Rest}`>
  : Path extends `${string}/:${infer Name}`
    ? Name
    : never

/** What lasts as long as the server, and every route can use. */
export interface Means {
  db: Store
  files: FileStore
  jobs: Jobs
  /** Seals the secrets that are stored. */
  vault: Vault
  /** The only way to an address that a user has named. */
  fetchOutside: FetchOutside
  /** Tells the pages that work together what a request has changed for them. */
  bus: Bus
  log: Log
  newId: () => string
  settings: Settings
}

/** What every route gets, whatever its path. */
export interface Call extends Means {
  user: User | null
  /** Milliseconds since 1970. */
  now: number
  /** When the request began to arrive. Over a weak network, a large one takes its time. */
  begunAt: number
  headers: IncomingHttpHeaders
  /** The body as it came, for the few routes that take plain text. */
  text: string
  /** Where the request came from. */
  address: string
  /** This server as the client addresses it, such as "http://localhost:4100". */
  origin: string
  setCookie: (name: string, value: string, options?: CookieOptions) => void
  tries: Tries
}

/** What the server was started with and routes need to know. */
export interface Settings {
  /** Milliseconds without a request after which a session ends. */
  sessionIdle: number
  /** How much work hashing a password is: the power of two that scrypt takes as its cost. */
  passwordCost: number
  /** How mail leaves the school. Without it, mail is off. */
  mail?: Mailer
  /** Mails stay on the server, as in the demo. */
  keepsMails?: boolean
  /** The address under which users reach the server, if the operator has named one. */
  publicUrl?: string
  /** The address on which the server listens; only this machine reaches it without one. */
  host?: string
  converters: Converters
  /** Where users can sign in besides with a password. */
  signInProviders: readonly SignInProvider[]
  adfs?: AdfsProvider
  /** In the place of the documented addresses of the providers that the school sets up itself. */
  providerAddresses?: Pick<SignInProvider, 'tokenUrl' | 'profileUrl'>
  /** Where parents get their app, if the school has one. Messages reach them by mail. */
  parentAppUrl?: string
  /** The embed address of a video that introduces the class page. */
  classVideoUrl?: string
  /** What the drive offers from outside the school. */
  driveSources: DriveSources
  /** The school's account at the payment service. Without it nothing is bought or sold. */
  payments?: PaymentSettings
  downloadLinks?: OfferedDownloads
  /** Who may make an account for themselves; nobody by default. */
  registration?: readonly SignUpKind[]
  /** With it, teachers who sign up solve a reCAPTCHA in the place of our own picture. */
  recaptcha?: RecaptchaSettings
}

/** A call as the route's row describes it. */
export interface RouteCall<Path, Body, Query, Who, Upload> extends Call {
  params: { [Name in ParamNames<Path>]: string }
  body: Read<Body>
  query: Read<Query>
  /** Lies at its `path` until the row has answered, unless the row keeps it. */
  file: Upload extends object ? ReceivedFile : undefined
  user: Who extends 'public' ? User | null : User
  session: Who extends 'public' ? Session | null : Session
}

/** What a row may say beside who calls it, what it takes and what it answers. */
interface RouteOptions {
  /** The bytes that its body may have, for whoever may call: else 4 MB for a session's learner, 1 MB, or 64 KB without sign-in. */
  limit?: number
  /** In the place of `limit` for students, and for guests of a class session. */
  studentLimit?: number
  /** Its path begins at the server's own root, not at that of the REST calls. */
  outsideRoot?: boolean
  /** Pages of any origin may read it, without cookies. Only for what is the same to whoever asks. */
  anyOrigin?: boolean
  /** Its last parameter takes the rest of the path, with its slashes. */
  takesRest?: boolean
  /** A GET that does something: only a window that goes there may ask it, no picture, frame or script of a page. */
  onlyNavigation?: boolean
  /** What it refuses to guests may be open to a user: a page whose user's sign-in has ended then asks for it, and goes on. */
  mayNeedSignIn?: boolean
}

/** A row as the gateway reads it, its types checked and forgotten. */
export interface Route extends RouteOptions {
  access: Access
  body?: Fields
  query?: Fields
  /** It takes a form with a file; `body` then describes the form's other fields. */
  upload?: UploadRule
  answer: (call: RouteCall<string, z.ZodUnknown, z.ZodUnknown, 'public', UploadRule | undefined>) => unknown
  show?: (call: Parameters<Route['answer']>[0], id: string) => unknown
}

type RowCall<Path, Body, Query, Who, Upload> = RouteCall<
  Path,
  Path extends keyof Body ? Body[Path] : unknown,
  Path extends keyof Query ? Query[Path] : unknown,
  Who,
  Path extends keyof Upload ? Upload[Path] : undefined
>

export type Resource = Readonly<Record<string, Route>>

/**
 * A table of routes. Each row says who may call it, what it takes and what it answers: data, or an `answer` or `page`
 * with more beside it, or a `FileAnswer`. After work that takes long it gives a function, its last step, which is stored
 * in one go with the answer. A row turns a request down by throwing a `refusal`.
 */
export function resource<const Body, const Query, const Upload, const Who>(
  routes: { [Path in keyof Body]: { body?: Body[Path] & Fields } } & {
    [Path in keyof Query]: { query?: Query[Path] & Fields }
  } & { [Path in keyof Upload]: { upload?: Upload[Path] & UploadRule } } & {
    [Path in keyof Who]: Path extends RoutePath
      ? RouteOptions & {
          access: Who[Path] & Access
          answer: (call: RowCall<Path, Body, Query, Who[Path], Upload>) => unknown
          /**
           * Where a record may be so long that keeping it as an answer would hold others up: `answer` then gives only its
           * id, and this shows it, also when the request comes again.
           */
          show?: (call: RowCall<Path, Body, Query, Who[Path], Upload>, id: string) => unknown
        }
      : never
  },
): Resource {
  // The gateway hands each row exactly the call that its own types describe.
  return routes as unknown as Resource
}
