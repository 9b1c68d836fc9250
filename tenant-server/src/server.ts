import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { type AddressInfo, setDefaultAutoSelectFamilyAttemptTimeout } from 'node:net'
import { dirname, join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import texts from '#strings/en-US/server.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { DEVELOPMENT_ROOT, REST_ROOT, WEB_ROOT } from '../contract/paths.ts'
import { PASSWORD_COST } from './auth/passwords.ts'
import { Bus, type BusOptions } from './bus/Bus.ts'
import { DevelopmentControls } from './development/DevelopmentControls.ts'
import { cutFlood } from './http/cutFlood.ts'
import { Gateway, type GatewayOptions } from './http/Gateway.ts'
import { HeldMemory } from './http/HeldMemory.ts'
import { KeptAnswers, sweepAnswers } from './http/KeptAnswers.ts'
import { languageOf } from './http/languageOf.ts'
import type { Means, Resource, Settings } from './http/resource.ts'
import { sourceFinder } from './http/sourceFinder.ts'
import { takeRestInTurns } from './http/takeInTurns.ts'
import { WatchedRequest } from './http/WatchedRequest.ts'
import { Log } from './Log.ts'
import { mailer } from './mail/mailer.ts'
import type { SendMail } from './mail/outbox.ts'
import { outsideFetcher } from './outside/fetchOutside.ts'
import { giveBackAwayTime, leapWatch, notePulse } from './resources/assessmentEngine/awayTime.ts'
import { endOverdue } from './resources/assessmentEngine/runningDelivery.ts'
import { findSchool } from './resources/configuration/school.ts'
import { removeBrokenCopies } from './resources/drive/copyEntries.ts'
import { forgetDeleted } from './resources/drive/core/restoreEntry.ts'
import { handOverAll } from './resources/drive/handOver.ts'
import { FileStore } from './resources/files/FileStore.ts'
import { channels, resources } from './resources/index.ts'
import type { JobKind } from './resources/jobs/JobKind.ts'
import { Jobs } from './resources/jobs/Jobs.ts'
import { RESUMED_KINDS } from './resources/jobs/resumedKinds.ts'
import { clearDeletedLessons } from './resources/lessons/records.ts'
import { endExpired } from './resources/sessions/stopSession.ts'
import { endAbsences } from './resources/sessions/whoTeaches.ts'
import { Vault } from './secrets/Vault.ts'
import { seedSchoolBasics } from './seed/schoolBasics.ts'
import { Disk, freeSpaceIn } from './store/Disk.ts'
import { journalMover } from './store/journal.ts'
import { readerLanguage } from './store/readerLanguage.ts'
import { Store } from './store/Store.ts'
import { desktopHelpPage } from './web/desktopHelpPage.ts'
import { importHelpPage } from './web/importHelpPage.ts'
import { legalPage } from './web/legalPage.ts'
import { plainPage } from './web/plainPage.ts'
import { findRedirect } from './web/redirects.ts'
import { StartPage } from './web/StartPage.ts'
import { StaticFiles } from './web/StaticFiles.ts'
import { noteConnection } from './work/nextTurn.ts'

export interface ServerOptions
  extends Partial<Omit<Settings, 'mail'>>,
    Pick<BusOptions, 'leaveTime' | 'loginTime' | 'pollPause'> {
  /** The SQLite file with the school's data, whose uploads lie beside it; without it the data last as long as the server. */
  file?: string
  /** The bytes of such a file, with which a school without one begins. */
  bytes?: Buffer
  /** 0 or nothing: any free port. */
  port?: number
  /** The folder of the built web application. */
  webFolder?: string
  /** Those of its earlier versions, which pages may still have open. */
  earlierWebFolders?: readonly string[]
  now?: () => number
  /** The bytes that are free where the data lie, in the place of what the disk says. */
  freeSpace?: () => number
  newId?: () => string
  /** The addresses or subnets of the proxies whose word on a request's sender and protocol is believed; none by default. */
  trustProxy?: readonly string[]
  /** Other origins whose pages may call, such as the bundler's development server. */
  allowedOrigins?: readonly string[]
  /** Hosts in a private network, or this machine, that the server may fetch from when a user names them. */
  privateHosts?: readonly string[]
  /** Takes the mails to users. Without it, nobody can be sent one. */
  sendMail?: SendMail
  /** Lets anybody who reaches the server expire sessions and make requests fail. */
  developmentControls?: boolean
  /** Routes beside the school's own, with which a test tries what all routes share. */
  moreResources?: readonly Resource[]
  /** The bytes that it holds for others, such as unfinished requests; by default a part of what it may use. */
  memoryRoom?: number
  /** In the place of the kinds of jobs that go on after a restart. */
  resumedJobs?: readonly JobKind[]
  /** Takes what the operator should read. */
  write?: (text: string) => void
}

export interface RunningServer extends Pick<Means, 'db' | 'files' | 'jobs' | 'vault' | 'bus'> {
  url: string
  close: () => Promise<void>
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/** For so long the end of a server waits for what it is answering. */
const FINISHING_TIME = 5000
/** Node gives each address of a name a quarter of a second, in which a busy school reaches none that is far away. */
const ANSWERING_TIME = 2500
/**
 * Milliseconds that a connection stays open between two requests. Browsers and proxies, which keep it for a minute, must end
 * it first: a request that is on its way as the server ends it is lost.
 */
const LONGEST_REST = 75_000
/** Connections that wait to be let in, as many as systems allow. A phone whose own is dropped tries again after seconds. */
const MOST_AT_THE_DOOR = 4096

/** Starts a school's back-end on this machine. */
export async function start(options: ServerOptions = {}): Promise<RunningServer> {
  const { now = Date.now } = options
  const log = new Log(options.write ?? console.log, now)
  const url = () => `http://localhost:${(server.address() as AddressInfo).port}`
  setDefaultAutoSelectFamilyAttemptTimeout(ANSWERING_TIME)
  const memory = new HeldMemory(options.memoryRoom)
  const means = openMeans(options, { log, now, url, memory })
  const { db, files, jobs, bus } = means
  seedSchoolBasics({ db, files, now: now() })
  giveBackAwayTime(db, now())
  removeBrokenCopies({ db, now: now(), newId: means.newId })
  handOverAll(db)
  const answer = answerer({ means, log, now, memory }, options)
  const answering = new Set<Promise<void>>()
  // A clock that is handed in passes time by such leaps.
  const hasLeapt = options.now ? () => false : leapWatch(now)
  const report = (work: string) => (error: unknown) => log.add({ kind: 'fault', text: `${work}: ${error}` })
  const attempt = (name: string, work: () => void) => {
    try {
      work()
    } catch (error) {
      report(name)(error)
    }
  }
  const keepTime = () => attempt('Giving back time', () => hasLeapt() && giveBackAwayTime(db, now()))
  // A film needs long on a school's wireless network.
  const times = { requestTimeout: HOUR, keepAliveTimeout: LONGEST_REST }
  const server = createServer({ ...times, IncomingMessage: WatchedRequest }, (request, response) => {
    if (cutFlood(request, response, log)) return
    takeRestInTurns(request, response)
    // Whoever asks right after a sleep would hear that their test is over.
    keepTime()
    const answered = answer(request, response)
      .catch((error: unknown) => {
        log.add({ kind: 'fault', text: String(error) })
        response.destroy()
      })
      .finally(() => answering.delete(answered))
    answering.add(answered)
  })
  server.on('connection', noteConnection)
  bus.transport.attach(server)
  try {
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject)
      server.listen(options.port ?? 0, options.host ?? '127.0.0.1', MOST_AT_THE_DOOR, resolve)
    })
  } catch (error) {
    bus.close()
    files.close()
    db.close()
    throw error
  }
  jobs.resume(options.resumedJobs ?? RESUMED_KINDS)
  const sweep = () =>
    Promise.all([files.sweep().finally(() => forgetDeleted(db, now())), sweepAnswers(db, now())]).catch(
      report('Sweeping'),
    )
  let swept: Promise<unknown> = sweep()
  const sweeper = setInterval(() => {
    swept = swept.then(sweep)
  }, HOUR)
  const moveJournal = journalMover(db.file)
  const timekeeper = setInterval(() => {
    swept = swept
      .then(() => clearDeletedLessons(db))
      .catch(report('Deleted lessons'))
      .then(moveJournal)
      .catch(report('Journal'))
    keepTime()
    attempt('Ending assessments', () => {
      endOverdue({ db, bus, now: now() })
      notePulse(db, now())
    })
  }, 1000)
  // Not at once: after a restart, pages need a moment to come back, and what they show is kept.
  const caretaker = setInterval(() => {
    attempt('Ending class sessions and jobs', () => {
      endExpired({ db, bus, now: now() })
      endAbsences({ db, bus, now: now() })
      jobs.endLost()
    })
  }, MINUTE)
  return {
    url: url(),
    db,
    files,
    jobs,
    bus,
    vault: means.vault,
    close: async () => {
      const closed = new Promise((resolve) => server.close(resolve))
      jobs.close()
      bus.close()
      memory.close()
      server.closeAllConnections()
      clearInterval(sweeper)
      clearInterval(timekeeper)
      clearInterval(caretaker)
      await Promise.all([closed, swept])
      // Who has gone may have left an answer half made, which still writes.
      await Promise.race([Promise.all(answering), setTimeout(FINISHING_TIME, undefined, { ref: false })])
      log.flush()
      files.close()
      db.close()
    },
  }
}

/** Opens the school's data, and all else that routes work with. */
function openMeans(
  options: ServerOptions,
  { log, now, url, memory }: { log: Log; now: () => number; url: () => string; memory: HeldMemory },
) {
  const { newId = generateHouseId, sessionIdle = HOUR / 2, passwordCost = PASSWORD_COST } = options
  const { publicUrl, allowedOrigins = [], signInProviders = [], driveSources = {}, converters = {} } = options
  const { file, freeSpace = file && (() => freeSpaceIn(dirname(file))) } = options
  const disk = freeSpace ? new Disk(freeSpace) : undefined
  const db = new Store(file, { disk, bytes: options.bytes })
  const besideStore = (name: string) => file && join(dirname(file), name)
  const mail = options.sendMail && mailer(options.sendMail, () => publicUrl?.replace(/\/+$/, '') ?? url(), log)
  const means = {
    db,
    log,
    files: new FileStore(db, now, besideStore('files'), disk),
    vault: new Vault(besideStore('secrets.key')),
    bus: new Bus({ ...options, db, log, now, channels, sessionIdle, allowedOrigins, memory }),
    fetchOutside: outsideFetcher(options.privateHosts),
    newId,
    settings: { ...options, converters, sessionIdle, passwordCost, mail, signInProviders, driveSources },
  }
  return { ...means, jobs: new Jobs(means, log, now) }
}

type Core = Pick<GatewayOptions, 'means' | 'log' | 'now' | 'memory'>
type Answerer = (request: IncomingMessage, response: ServerResponse) => Promise<void>

/** Sends each request where its address belongs: REST calls, the web application's files, or a short address's page. */
function answerer(core: Core, options: ServerOptions): Answerer {
  const kept = new KeptAnswers(core.means)
  const common = {
    ...core,
    kept,
    allowedOrigins: options.allowedOrigins ?? [],
    findSource: sourceFinder(options.trustProxy),
  }
  const rows = [...resources, ...(options.moreResources ?? [])]
  const controls = options.developmentControls ? new DevelopmentControls() : undefined
  const gateways = [REST_ROOT, ''].map(
    (root) => new Gateway({ ...common, root, resources: rows, intervene: controls?.intervene }),
  )
  if (controls)
    gateways.push(new Gateway({ ...common, root: DEVELOPMENT_ROOT, resources: [controls.routes(core.log)] }))
  const { webFolder, earlierWebFolders } = options
  const web = webFolder === undefined ? undefined : new StaticFiles(webFolder, earlierWebFolders)
  const startPage = webFolder === undefined ? undefined : new StartPage(webFolder, gateways[0]!)

  const answer: Answerer = async (request, response) => {
    const address = request.url ?? '/'
    const gateway = gateways.find((one) => one.takes(request))
    if (gateway) return gateway.handle(request, response)
    core.memory.watch(response, 'stranger')
    if (await startPage?.serve(request, response)) return
    const redirect = findRedirect(address)
    if (redirect) {
      response.writeHead(302, { Location: redirect }).end()
      return
    }
    const path = address.split('?', 1)[0] ?? ''
    if (path.startsWith(WEB_ROOT) && (await web?.serve(path.slice(WEB_ROOT.length), request, response))) return
    const { name } = findSchool(core.means.db)
    const language = languageOf(request.headers)
    const page =
      (await legalPage(path, name, language)) ??
      (await desktopHelpPage(path, name, language)) ??
      (await importHelpPage(path, language))
    if (page) {
      response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(page)
      return
    }
    const { text } = await translateInto(language, texts.notFound)
    const notFound = plainPage(escapeHtml(text), '', language)
    response.writeHead(404, { 'Content-Type': 'text/html; charset=utf-8' }).end(notFound)
  }
  return async (request, response) => {
    if (core.means.bus.transport.serve(request, response)) return
    await readerLanguage.run(languageOf(request.headers), () => answer(request, response))
  }
}
