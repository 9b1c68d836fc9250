import { resolve } from 'node:path'
import { runnerImport } from 'vite'

/** A program that uses parts of a page has no use for their looks. */
const withoutStyles = {
  name: 'without-styles',
  /** @type {'pre'} */
  enforce: 'pre',
  /** @param {string} id */
  resolveId: (id) => (id.endsWith('.css') ? '\0styles.js' : undefined),
  /** @param {string} id */
  load: (id) => (id === '\0styles.js' ? 'export default ""' : undefined),
}

/** Runs one of the project's TypeScript programs: `node scripts/run-typescript.mjs FILE`. */
await runnerImport(resolve(process.argv[2] ?? ''), { plugins: [withoutStyles] })
