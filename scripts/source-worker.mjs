import { createServer } from 'vite'
import { root } from './folders.mjs'

/** The server's worker program from its sources, for a server that isn't built. */
const sources = await createServer({
  configFile: false,
  root,
  logLevel: 'error',
  appType: 'custom',
  optimizeDeps: { noDiscovery: true },
  server: { middlewareMode: true, ws: false, watch: null },
})

export default (await sources.ssrLoadModule('/tenant-server/src/work/worker.ts')).default
