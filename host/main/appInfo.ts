import { execFileSync } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { appDataFolder } from '../../scripts/data-folder.mjs'
import type { AppInfo } from '../types.ts'
import { windowsFolder } from './windowsFolders.ts'

export interface AppInfoOptions {
  appFolder: string
  dataFolder: string
  version: string
  releaseTag?: string
  locale?: string
}

export function readAppInfo({ appFolder, dataFolder, version, releaseTag, locale }: AppInfoOptions): AppInfo {
  const platform = process.platform === 'win32' || process.platform === 'darwin' ? process.platform : 'linux'
  return {
    version,
    releaseTag,
    platform,
    arch: process.arch,
    execPath: process.execPath,
    locale: locale ?? systemLocale(),
    machineId: machineId(dataFolder),
    isDevelopment: process.env.NODE_ENV === 'development',
    paths: {
      app: withLargeDrive(appFolder),
      userData: withLargeDrive(dataFolder),
      appData: appDataFolder(),
      documents: userFolder('DOCUMENTS') ?? join(homedir(), 'Documents'),
      temp: tmpdir(),
    },
  }
}

function systemLocale(environment = process.env): string {
  // Other formats know it too, but take 20 ms to load.
  const { locale } = new Intl.PluralRules().resolvedOptions()
  // An empty LC_ALL hides the language that the desktop names beside it.
  if (locale !== 'und') return locale
  return /^[a-z]{2,3}(_[A-Z]{2})?/.exec(environment.LANG ?? '')?.[0].replace('_', '-') ?? 'en-US'
}

/** As the browser writes it in addresses, which are compared letter by letter. */
function withLargeDrive(path: string): string {
  return path.replace(/^[a-z]:/, (drive) => drive.toUpperCase())
}

/** A folder of the user, where the system keeps it: under its name in the user's language, or moved elsewhere. */
export function userFolder(name: 'DESKTOP' | 'DOCUMENTS' | 'DOWNLOAD'): string | undefined {
  if (process.platform === 'win32') return windowsFolder(name)
  const settings = readText(join(appDataFolder(), 'user-dirs.dirs'))
  const folder = settings?.match(new RegExp(`^XDG_${name}_DIR="(.+)"`, 'm'))?.[1]
  return folder?.replace(/^\$HOME/, homedir())
}

/** The system's own number of this machine, or one drawn once and kept with the data. */
function machineId(dataFolder: string): string {
  const known = systemMachineId()
  if (known) return known
  const file = join(dataFolder, 'machine-id')
  const kept = readText(file)
  if (kept) return kept
  const drawn = randomUUID()
  mkdirSync(dataFolder, { recursive: true })
  writeFileSync(file, drawn)
  return drawn
}

function systemMachineId(): string | undefined {
  if (process.platform === 'linux') return readText('/etc/machine-id')?.trim()
  const [program, args, pattern] =
    process.platform === 'win32'
      ? ['reg', ['query', 'HKLM\\SOFTWARE\\Microsoft\\Cryptography', '/v', 'MachineGuid'], /REG_SZ\s+(\S+)/]
      : ['ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice'], /"IOPlatformUUID" = "(.+)"/]
  try {
    return execFileSync(program as string, args as string[], { encoding: 'utf8' }).match(pattern as RegExp)?.[1]
  } catch {
    // Without the system's word the number drawn by us serves as well.
    return undefined
  }
}

function readText(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8')
  } catch {
    return undefined
  }
}
