import { resolve } from 'node:path'
import { runnerImport } from 'vite'

/** Runs one of the project's TypeScript programs: `node scripts/run-typescript.mjs FILE`. */
await runnerImport(resolve(process.argv[2] ?? ''))
