import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { plainPage } from './plainPage.ts'

const ARTICLES = {
  'The wheel':
    'Press the hub to open its ring, and again to close it. Drag the hub to put the wheel where you can reach it.',
  'Lessons, activities and assessments':
    'Choose Apps to make a new one, to open a file, or to turn a PDF into a lesson. If the computer went off before you saved, open the same file again: you are asked whether to go on with your changes.',
  'Writing on the screen':
    'Pen writes over whatever the screen shows. Whiteboard gives you empty cards, which you can save as a lesson.',
  'A class on its own devices':
    'Sign in and choose a class. Students open the address that the board shows and type its code. You can then send them a picture or ask them a question.',
  'Pictures and recordings':
    'Screenshot takes the screen, a window or an area, and records the screen or your voice. All of it is kept in the folder OrvantaDesktop of your documents.',
}

/** Where the links of the wheel's help panel lead. */
export function desktopHelpPage(path: string, school: string): string | undefined {
  if (path === '/desktop/help') {
    const articles = Object.entries(ARTICLES).map(([title, text]) => `<h2>${title}</h2><p>${text}</p>`)
    return plainPage('Help for Orvanta Desktop', articles.join('\n'))
  }
  if (path !== '/desktop/support') return undefined
  return plainPage(
    'Support',
    `<p>Orvanta is run by ${escapeHtml(school)}: its administrator can help you with your account and your classes.</p>
    <p>If something went wrong, tell them what you did and when, and the version that the wheel’s menu shows.</p>
    <p><a href="/desktop/help">Help for Orvanta Desktop</a></p>`,
  )
}
