import { createRequire } from 'node:module'
import { parseSync, Visitor } from 'vite'
import { HAS_LOOKBEHIND, OLDEST } from './browsers.mjs'

/** @typedef {import('@mdn/browser-compat-data').Identifier} Identifier */
/** @typedef {import('vite').ESTree.Expression | import('vite').ESTree.PrivateIdentifier | import('vite').ESTree.BindingIdentifier | null} Name */

const LOOKBEHIND = 'lookbehind'

/** @type {Set<string> | undefined} */
let missing

const versions = Object.entries({ ...OLDEST, safari_ios: OLDEST.safari })

/**
 * Calls that one of the oldest browsers lacks, for files that run in them. `.name?.()` minds that itself. A method is told by
 * its name alone, so one that the files declare themselves passes, and so does what they fill in.
 * @param {{ path: string, code: string }[]} files
 * @returns {string[]} a line for each */
export function findTooNew(files) {
  missing ??= findMissing()
  const gone = missing
  const own = new Set()
  const calls = files.flatMap(({ path, code }) => {
    const names = new Set(HAS_LOOKBEHIND.test(code) ? [LOOKBEHIND] : [])
    /** @param {{ key: Name }} member */
    const noteMember = ({ key }) => void own.add(`.${nameOf(key)}`)
    /** @param {{ callee: Name, optional?: boolean }} call */
    const noteCall = ({ callee, optional }) => void (optional || names.add(describe(callee)))
    new Visitor({
      Property: noteMember,
      MethodDefinition: noteMember,
      PropertyDefinition: noteMember,
      TSPropertySignature: noteMember,
      TSMethodSignature: noteMember,
      ImportSpecifier: ({ local }) => void own.add(local.name),
      ClassDeclaration: ({ id }) => void own.add(nameOf(id)),
      FunctionDeclaration: ({ id }) => void own.add(nameOf(id)),
      CallExpression: noteCall,
      NewExpression: noteCall,
    }).visit(parseSync(path, code).program)
    return [...names].map((name) => ({ path, name }))
  })
  return calls
    .filter(({ name }) => gone.has(name) && !own.has(name) && !own.has(name.replace(/^\w+(?=\.)/, '')))
    .map(({ path, name }) => `${path}: ${name}`)
}

/** @param {Name} node */
const nameOf = (node) => (node && 'name' in node ? String(node.name) : '')

/** @param {Name} callee */
function describe(callee) {
  if (callee?.type !== 'MemberExpression') return nameOf(callee)
  const [owner, name] = [nameOf(callee.object), nameOf(callee.property)]
  return /^[A-Z]/.test(owner) ? `${owner}.${name}` : `.${name}`
}

/** What one of the oldest browsers lacks: `Name`, `Owner.name`, and `.name` for what no kind of object has there. */
function findMissing() {
  // A module of twenty megabytes would take longer.
  const { api, javascript } = createRequire(import.meta.url)('@mdn/browser-compat-data')
  // The compiler refuses its methods, and React's children have one of the same name.
  const { Iterator: _, ...builtins } = javascript.builtins
  const [gone, there] = [new Set([LOOKBEHIND]), new Set()]
  for (const [owner, members] of Object.entries({ ...api, ...builtins, ...builtins.Intl })) {
    if (isMissing(members)) gone.add(owner)
    for (const [key, member] of Object.entries(members)) {
      const name = key.replace('_static', '')
      if (isMissing(member)) gone.add(`${owner}.${name}`).add(`.${name}`)
      else there.add(`.${name}`)
    }
  }
  for (const name of there) gone.delete(name)
  return gone
}

/** @param {Identifier} feature */
function isMissing({ __compat: compat }) {
  return versions.some(([browser, version]) => {
    const support = compat?.support[/** @type {import('@mdn/browser-compat-data').BrowserName} */ (browser)]
    if (!support) return false
    return ![support]
      .flat()
      .some((since) => isWhole(since) && Number.parseFloat(String(since.version_added)) <= version)
  })
}

/** @param {import('@mdn/browser-compat-data').SimpleSupportStatement} statement */
const isWhole = ({ flags, prefix, alternative_name, version_removed }) =>
  !(flags || prefix || alternative_name || version_removed)
