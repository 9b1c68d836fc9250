/*
 * Feeds pairs of paths to findBreach, which answers a forbidden import with advice and an allowed
 * one with undefined, then gives findImports a source text and compares the paths it finds.
 */
import { expect, test } from 'vitest'
import { findBreach, findImports } from './rooms.mjs'

const web = (path: string) => `plugins/orvanta/${path}`

// Each pattern picks out the rule that has to answer, so a pair refused for some other reason
// fails too.
test.each([
  [web('foundation/a.ts'), web('ui-kit/b.tsx'), /^foundation comes before ui-kit: load it on demand/],
  [web('assessment/model/a.ts'), web('assessment/builder/b.ts'), /^assessment\/model comes before assessment:/],
  [web('presenter/a.ts'), web('question-types/player/b.ts'), /^presenter comes before question-types:/],
  [web('routes.tsx'), 'tenant-server/src/server.ts', /contract/],
  [web('routes.tsx'), 'common/files/a.ts', /own rooms/],
  ['renderer-process/a.ts', 'main-process/b.ts', /only types/],
  ['tenant-server/src/a.ts', 'main-process/b.ts', /only types/],
  ['common/entities/a.ts', 'renderer-process/b.ts', /only types/],
  ['tenant-server/src/a.ts', 'common/shell/i18n.ts', /shell alone/],
  ['common/files/a.ts', 'common/shell/application.ts', /shell alone/],
  ['host/page/a.ts', 'common/LogService.ts', /knows no application/],
  ['tenant-server/src/a.ts', web('lesson/stage/CardView.tsx'), /without a page/],
])('%s may not import %s', (from, to, advice) => {
  expect(findBreach(from, to)).toMatch(advice)
})

// The first pair is the first forbidden one turned round: the order binds one way only. The
// presenter may reach question-types/types, though not question-types/player.
test.each([
  [web('ui-kit/b.tsx'), web('foundation/a.ts')],
  [web('presenter/a.ts'), web('question-types/types/b.ts')],
  [web('routes.tsx'), web('reports/a.tsx')],
  [web('drive/a.ts'), 'tenant-server/contract/paths.ts'],
  ['tenant-server/src/a.ts', 'common/entities/b.ts'],
  ['renderer-process/a.tsx', 'common/shell/b.ts'],
])('%s may import %s', (from, to) => {
  expect(findBreach(from, to)).toBeUndefined()
})

test('only what is loaded at once counts as an import', () => {
  const source = [
    "import './a.css'",
    "import {\n  b,\n  type B,\n} from '#kit/b.ts'",
    "export * from '../c.ts'",
    "import type { D } from './d.ts'",
    "import React from 'react'",
    "export const e = () => import('./e.ts')",
  ].join('\n')
  // Relative paths start from web/room, and "#kit/b.ts" puts "b.ts" in the place of the star. The
  // type import, the package and the import() call must be absent.
  expect(findImports('web/room/file.ts', source, { '#kit/*': './web/kit/*' })).toEqual([
    'web/room/a.css',
    'web/kit/b.ts',
    'web/c.ts',
  ])
})
