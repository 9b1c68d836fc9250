import { Color } from '#foundation/utils/Color.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import type { ThemeElement } from './theme.ts'

interface FontRule {
  read: (element: ThemeElement) => string | undefined
  /** The editor writes a value in its own way, so two spellings may mean the same. */
  meaning: (value: string) => unknown
}

const FONT_RULES = new Map<string, FontRule>([
  ['color', { read: ({ fontColor }) => fontColor, meaning: colorOf }],
  ['font-size', { read: ({ fontSize }) => (fontSize ? `${fontSize}px` : undefined), meaning: Number.parseFloat }],
  ['font-family', { read: ({ fontFamily }) => fontFamily, meaning: (value) => value.replace(/["']|\s/g, '') }],
])

const ENTITIES: Record<string, string> = { quot: '"', apos: "'", amp: '&', lt: '<', gt: '>' }

/** Gives typed text the font of another theme wherever it still has the former theme's; the teacher's own choices stay. */
export function restyleText(html: string, from: ThemeElement, to: ThemeElement): string {
  return html.replace(/(<[^<>]*?\sstyle=")([^"]*)"/g, (_, start: string, style: string) => {
    const declarations = readDeclarations(style).flatMap(([name, value]) => {
      const rule = FONT_RULES.get(name)
      const former = rule?.read(from)
      const next = rule && former && rule.meaning(former) === rule.meaning(value) ? rule.read(to) : value
      return next === undefined ? [] : [`${name}:${next}`]
    })
    return `${start}${escapeHtml(declarations.join(';'))}"`
  })
}

function readDeclarations(attribute: string): [string, string][] {
  const style = attribute.replace(/&(?:#(\d+)|(\w+));/g, (entity, code?: string, name = '') =>
    code ? String.fromCharCode(Number(code)) : (ENTITIES[name] ?? entity),
  )
  return (style.match(/(?:"[^"]*"|'[^']*'|\([^)]*\)|[^;])+/g) ?? []).flatMap((declaration) => {
    const [name = '', ...value] = declaration.split(':')
    return name.trim() ? [[name.trim(), value.join(':').trim()] as [string, string]] : []
  })
}

function colorOf(text: string): string {
  try {
    return new Color(text).toRGBAColorFunctionString()
  } catch {
    // A colour by name is compared as it is written.
    return text.toLowerCase()
  }
}
