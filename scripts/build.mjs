import { rm } from 'node:fs/promises'
import { build } from 'vite'
import { bridges, programs, shellPages, webApp } from './builds.mjs'
import { checkBundleSize } from './bundle-size.mjs'
import { buildFolder } from './folders.mjs'
import { fingerprint, recordBuild } from './sources.mjs'

// A test run or a developer's shell may have set another one, and libraries would come with their checks.
process.env.NODE_ENV = 'production'
const sources = fingerprint()
await rm(buildFolder, { recursive: true, force: true })
const [web] = await Promise.all(
  [webApp(), shellPages(), programs(), ...bridges()].map((config) => build({ logLevel: 'warn', ...config })),
)
checkBundleSize(/** @type {import('vite').Rolldown.RolldownOutput} */ (web).output)
recordBuild(sources)
