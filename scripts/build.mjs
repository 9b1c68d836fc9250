import { build } from 'vite'
import { bridges, programs, shellPages, webApp } from './builds.mjs'

await Promise.all(
  [webApp(), shellPages(), programs(), ...bridges()].map((config) => build({ logLevel: 'warn', ...config })),
)
