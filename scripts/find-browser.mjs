import { accessSync, constants, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'

const commands = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
  'microsoft-edge-stable',
  'msedge',
]

const macPrograms = ['Chromium', 'Google Chrome', 'Microsoft Edge'].map((name) => `${name}.app/Contents/MacOS/${name}`)

const windowsPrograms = [
  'Chromium/Application/chrome.exe',
  'Google/Chrome/Application/chrome.exe',
  'Microsoft/Edge/Application/msedge.exe',
]

/** The Chromium, Chrome or Edge of this computer: the one that `CHROMIUM_PATH` names, else the first one found.
 * @returns {string | undefined} */
export function findBrowser() {
  const chosen = process.env.CHROMIUM_PATH
  if (chosen) return isProgram(chosen) ? chosen : undefined
  return [...onPath(commands), ...usualPlaces()].find(isProgram)
}

/** The browser without a user interface, which plays stories in half the time; else the full one.
 * @returns {string | undefined} */
export function findQuickBrowser() {
  return (process.env.CHROMIUM_PATH ? undefined : findHeadlessShell()) ?? findBrowser()
}

export function findHeadlessShell() {
  return onPath(['chromium-headless-shell']).find(isProgram)
}

/** @param {readonly string[]} names */
function onPath(names) {
  const ending = process.platform === 'win32' ? '.exe' : ''
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  return names.flatMap((name) => folders.map((folder) => join(folder, name + ending)))
}

function usualPlaces() {
  const { env, platform } = process
  if (platform === 'darwin') {
    return macPrograms.flatMap((name) => ['/Applications', join(homedir(), 'Applications')].map((f) => join(f, name)))
  }
  if (platform === 'win32') {
    const folders = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].filter(
      (folder) => folder !== undefined,
    )
    return windowsPrograms.flatMap((name) => folders.map((folder) => join(folder, name)))
  }
  return ['/opt/google/chrome/chrome', '/opt/microsoft/msedge/msedge', '/snap/bin/chromium']
}

/** @param {string} path */
function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return statSync(path).isFile()
  } catch {
    return false
  }
}
