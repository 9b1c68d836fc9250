import './page.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { LaterSaves } from '#foundation/rest/laterSaves.ts'
import { currentDevice, type Device } from './Device.ts'

/**
 * Has the services of a page send their requests over its device. Each has addresses of its own here, as one process plays
 * both, and a page holds back a change while an earlier one at the same address goes out again.
 */
const numbers = new Map<Device | undefined, number>()
const startOf = () => {
  const device = currentDevice()
  if (!numbers.has(device)) numbers.set(device, numbers.size)
  return `/device${numbers.get(device)}`
}
const normalizeUrl = Environment.normalizeUrl.bind(Environment)
Environment.normalizeUrl = (address, withoutGateway) => startOf() + normalizeUrl(address, withoutGateway)
Object.defineProperty(FetchClient, 'env', { get: () => `${startOf()}/fundara` })
globalThis.fetch = (address, request) => {
  const path = String(address).replace(/^\/device\d+/, '')
  return currentDevice()?.fetch(path, request) ?? Promise.reject(new TypeError('No page has asked'))
}
LaterSaves.askToReplace = async () => currentDevice()?.askToReplace() ?? false
