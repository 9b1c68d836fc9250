/*
 * Draws the desktop's two plain pages, one with help topics and one on whom to ask. Any other path
 * gives undefined.
 */
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import server from '#strings/en-US/server.json'
import { htmlWords, plainPage } from './plainPage.ts'

const HELP = '/desktop/help'
const SUPPORT = '/desktop/support'
const TOPICS = ['wheel', 'apps', 'pen', 'class', 'capture'] as const

/** Where the links of the wheel's help panel lead. */
export async function desktopHelpPage(path: string, school: string, language?: string): Promise<string | undefined> {
  if (path !== HELP && path !== SUPPORT) return undefined
  const words = await htmlWords(language, server.desktopHelp)
  if (path === HELP) {
    // The topic `pen` takes its heading from `penTitle` and its text from `pen`, so a new topic
    // needs both strings.
    const articles = TOPICS.map((topic) => `<h2>${words[`${topic}Title`]}</h2><p>${words[topic]}</p>`)
    return plainPage(words.title, articles.join('\n'), language)
  }
  // `htmlWords` has escaped the texts, but not the school's name.
  const body = `<p>${stringFormat(words.whoHelps, escapeHtml(school))}</p>
    <p>${words.whatToTell}</p>
    <p><a href="${HELP}">${words.title}</a></p>`
  return plainPage(words.supportTitle, body, language)
}
