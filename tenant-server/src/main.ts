import { randomInt } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { STUDENT_ENTRANCE } from '../contract/paths.ts'
import { explainFailure } from './explainFailure.ts'
import { outbox } from './mail/outbox.ts'
import { smtp } from './mail/smtp.ts'
import { readPublicUrl } from './readPublicUrl.ts'
import { findSchool } from './resources/configuration/school.ts'
import { findStudentAddress } from './resources/configuration/studentAddress.ts'
import { findOnPath } from './resources/conversions/programs.ts'
import { readDriveSources } from './resources/drive/outside/DriveSources.ts'
import { readDownloadLinks } from './resources/marketplace/downloadLinks.ts'
import { readPaymentSettings } from './resources/marketplace/payment/PaymentService.ts'
import { startStandInPayments } from './resources/marketplace/payment/standInPayments.ts'
import { readRecaptchaSettings, readSignUpKinds } from './resources/registration/RegistrationSettings.ts'
import { readSignInProviders } from './resources/signInProviders/SignInProvider.ts'
import { DEMO_ACCOUNTS, seedDemoSchool } from './seed/demoSchool.ts'
import {
  FIRST_ADMINISTRATOR,
  findContents,
  foundSchool,
  inviteFounder,
  listAdministrators,
  newWayIn,
} from './seed/ownSchool.ts'
import { type ServerOptions, start } from './server.ts'
import { lockData } from './store/lockData.ts'
import { Store } from './store/Store.ts'

const BUILD = fileURLToPath(new URL('..', import.meta.url)).replace(/[/\\]$/, '')
const WEB_APPLICATION = 'plugins/orvanta'
/** Milliseconds in which work that was broken off removes its own files. */
const TIDYING_TIME = 2000

const HELP = `Runs a school's server.
  --port N          the port to listen on (any free one)
  --host ADDRESS    the address to listen on (only this machine reaches the server)
  --data FOLDER     where the school's data are kept (nowhere: they end with the program)
  --public-url URL  the address under which users reach the server, for students and for the links in mails
  --origin ADDRESS  another origin whose pages may call; can be repeated
  --trust-proxy ADDRESS
                    a proxy in front of the server (an address, a subnet or "loopback"), whose X-Forwarded-For and
                    X-Forwarded-Proto are believed; can be repeated
  --private-host HOST
                    a host in the school's own network that users' links may lead the server to; can be repeated
  --sign-in-providers FILE
                    a list of the outside providers at which users can sign in, as JSON that holds secrets: provider
                    (Google, Facebook, Office365, Clever), clientKey, clientSecret, tokenUrl, profileUrl, and newAccounts
                    (STAFF, STUDENT) if signing in makes one; or provider (ADFS) and metadata (an XML file beside this one)
  --drive-sources FILE
                    what the drive offers from outside, as JSON that holds secrets too: cloudDrives (provider, clientKey,
                    clientSecret), communities (name, url, userName, password), userRepositories (true), searchUrl (of
                    a SearXNG server)
  --office PROGRAM  LibreOffice's soffice, for the pages of office files and for importing slides (the one on the path)
  --flipchart-converter PROGRAM
                    the program that turns flipcharts and notebook files into lessons (none)
  --parent-app URL  where parents get their app, if the school has one; their messages come by mail
  --class-video URL the embed address of a video that introduces the class page
  --payments FILE   the school's account at PayPal, as JSON that holds a secret: url (of its REST interface), clientId,
                    clientSecret; without it nothing is bought or sold in the marketplace
  --download-links FILE
                    where the download pages lead, as JSON: desktop and powerpoint, each with macUrl, win32Url, win64Url,
                    lin32Url, lin64Url
  --registration WHO
                    who may sign up by themselves: teacher, student, or both with a comma between (nobody; the demo both)
  --recaptcha FILE  the school's keys for reCAPTCHA, as JSON that holds a secret: siteKey, secretKey; without it teachers
                    who sign up retype a picture
  --school NAME     begins a school of this name in empty data, and prints a link for its first administrator
  --reset-password USER
                    prints a link by which a user, such as the administrator, chooses a new password
  --seed-demo       fills an empty school with a demo class; its password comes from DEMO_PASSWORD or is drawn
  --development     lets anybody who reaches the server expire sessions and make requests fail, and pay with test money
Mails go out by SMTP when SMTP_URL (smtps://user:password@host) and MAIL_FROM are set. Without them a school sends none;
the demo and --development lay them as files into the data's outbox.`

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    host: { type: 'string' },
    data: { type: 'string' },
    'public-url': { type: 'string' },
    origin: { type: 'string', multiple: true },
    'trust-proxy': { type: 'string', multiple: true },
    'private-host': { type: 'string', multiple: true },
    'sign-in-providers': { type: 'string' },
    'drive-sources': { type: 'string' },
    office: { type: 'string' },
    'flipchart-converter': { type: 'string' },
    'parent-app': { type: 'string' },
    'class-video': { type: 'string' },
    payments: { type: 'string' },
    'download-links': { type: 'string' },
    registration: { type: 'string' },
    recaptcha: { type: 'string' },
    school: { type: 'string' },
    'reset-password': { type: 'string' },
    'seed-demo': { type: 'boolean' },
    development: { type: 'boolean' },
    help: { type: 'boolean' },
  },
})

if (values.help) console.log(HELP)
else {
  await run().catch((error: unknown) => {
    console.error(explainFailure(error, values))
    process.exitCode = 1
  })
}

/** Builds lie side by side under their numbers. The latest of the earlier ones comes first. */
function findEarlierBuilds(): string[] {
  const own = Number(basename(BUILD))
  if (!own) return []
  const numbers = readdirSync(dirname(BUILD)).map(Number)
  const earlier = numbers.filter((number) => number < own).sort((one, other) => other - one)
  return earlier.map((number) => join(dirname(BUILD), String(number)))
}

async function run(): Promise<void> {
  const publicUrl = values['public-url'] ? readPublicUrl(values['public-url']) : undefined
  const file = values.data && join(values.data, 'school.sqlite')
  const name = values.school?.trim()
  // A disk that isn't there yet, or a misspelt folder, would put a demo in the school's place.
  if (publicUrl && file && !name && !existsSync(file)) {
    throw new Error(
      `There is no school in ${values.data}. Look at --data and its disk, or begin one with --school NAME.`,
    )
  }
  if (values.data) {
    mkdirSync(values.data, { recursive: true, mode: 0o700 })
    shutOthersOut(values.data)
    lockData(values.data)
  }
  const contents = file ? peek(file) : 'nothing'
  if (name === '' || (name && contents === 'demo')) {
    console.error(name ? 'These data hold the demo school. Name another folder with --data.' : '--school needs a name.')
    process.exitCode = 1
    return
  }
  const isDemo = values['seed-demo'] && !name && contents !== 'own school'
  const server = await start({
    port: Number(values.port),
    host: values.host,
    file,
    webFolder: join(BUILD, WEB_APPLICATION),
    earlierWebFolders: findEarlierBuilds().map((build) => join(build, WEB_APPLICATION)),
    allowedOrigins: values.origin,
    trustProxy: values['trust-proxy'],
    privateHosts: values['private-host'],
    ...chooseMail(isDemo),
    publicUrl,
    ...(values['sign-in-providers'] && readSignInProviders(values['sign-in-providers'])),
    driveSources: values['drive-sources'] ? readDriveSources(values['drive-sources']) : undefined,
    converters: { office: values.office ?? findOnPath('soffice'), flipchart: values['flipchart-converter'] },
    parentAppUrl: values['parent-app'],
    classVideoUrl: values['class-video'],
    payments: await choosePayments(),
    downloadLinks: values['download-links'] ? readDownloadLinks(values['download-links']) : undefined,
    registration: readSignUpKinds(values.registration ?? (isDemo ? 'teacher,student' : '')),
    recaptcha: values.recaptcha ? readRecaptchaSettings(values.recaptcha) : undefined,
    developmentControls: values.development,
  })
  // What still waits for its turn could go on for minutes, and nothing of it can be stored any more.
  const end = () => void server.close().then(() => setTimeout(() => process.exit(), TIDYING_TIME).unref())
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, end)
  // Windows knows no signals: who has started the program cuts the line to it.
  process.once('disconnect', end)
  process.channel?.unref()

  if (name && contents === 'nothing') foundSchool(server.db, name)
  else if (name) console.log(`These data hold "${findSchool(server.db).name}" already: --school isn't needed again.`)
  if (publicUrl?.startsWith('https:') && !values['trust-proxy']) {
    console.log(
      'Name the proxy with --trust-proxy: until then no class session works over https, and all devices count as one.',
    )
  }
  const home = publicUrl ?? server.url
  const invitation = inviteFounder(server.db, home, Date.now())
  if (invitation) console.log(`Choose the password of "${FIRST_ADMINISTRATOR}" within an hour at ${invitation}`)
  const forgetful = values['reset-password']
  if (forgetful) tellWayIn(server.db, forgetful, home)
  if (isDemo) {
    const password = process.env.DEMO_PASSWORD || drawPassword()
    if (await seedDemoSchool({ ...server, password, withHistory: true })) {
      console.log(`Made a demo school. Sign in as ${DEMO_ACCOUNTS.map(({ login }) => login).join(', ')}: ${password}`)
    }
  }
  const students = findStudentAddress(server.url, { host: values.host, publicUrl })
  if (!students.localOnly) console.log(`Students join at ${students.studentUrl}${STUDENT_ENTRANCE.path}`)
  console.log(`The school's server listens at ${server.url}`)
}

/** Data from before folders were made private may be open to every account of the computer. */
function shutOthersOut(folder: string): void {
  const { mode } = statSync(folder)
  if (process.platform === 'win32' || !(mode & 0o007)) return
  try {
    chmodSync(folder, mode & 0o770)
  } catch {
    console.log(`Other accounts of this computer can read the school's data in ${folder}.`)
  }
}

function tellWayIn(db: Store, login: string, home: string): void {
  const link = newWayIn(db, login, home, Date.now())
  if (link) console.log(`Choose a new password of "${login}" within an hour at ${link}`)
  else {
    const names = listAdministrators(db).join(', ')
    console.log(`No active account named "${login}" has its password here. The administrators are ${names}.`)
  }
}

async function choosePayments() {
  if (values.payments) return readPaymentSettings(values.payments)
  return values.development ? (await startStandInPayments()).settings : undefined
}

function peek(file: string) {
  const db = new Store(file)
  try {
    return findContents(db)
  } finally {
    db.close()
  }
}

function chooseMail(isDemo = false): Pick<ServerOptions, 'sendMail' | 'keepsMails'> {
  const { SMTP_URL: url, MAIL_FROM: sender } = process.env
  if (url && sender) return { sendMail: smtp(url, sender) }
  if (url) console.log('SMTP_URL is not used: MAIL_FROM must name the sender too.')
  if (!values.data || !(isDemo || values.development)) {
    console.log('The school sends no mails until SMTP_URL and MAIL_FROM are set.')
    return {}
  }
  const folder = join(values.data, 'outbox')
  console.log(`Mails reach nobody: they are laid into ${folder}.`)
  return { sendMail: outbox(folder), keepsMails: true }
}

/** A password to read aloud and type: no letters that look alike, and a digit as the rule for passwords wants. */
function drawPassword(): string {
  const draw = (signs: string, count: number) =>
    Array.from({ length: count }, () => signs[randomInt(signs.length)]).join('')
  return draw('abcdefghjkmnpqrstuvwxyz', 8) + draw('23456789', 4)
}
