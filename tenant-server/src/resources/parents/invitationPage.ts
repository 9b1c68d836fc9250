import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import texts from '#strings/en-US/class.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { LONGEST_TITLE } from '../../../contract/classes.ts'
import { FileAnswer } from '../../http/FileAnswer.ts'
import { languageOf } from '../../http/languageOf.ts'
import type { Call } from '../../http/resource.ts'
import { plainPage } from '../../web/plainPage.ts'
import { findSchool } from '../configuration/school.ts'
import { addParent, findConfirmed, findInvitation } from './records.ts'

const HEADERS = {
  'Content-Disposition': 'inline',
  'Content-Security-Policy':
    "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'",
  // The address holds the key.
  'Referrer-Policy': 'same-origin',
}

/** The page behind an invitation's link. It only asks until it is given a name: mail programs open links by themselves. */
export async function invitationPage(call: Call, key: string, name = ''): Promise<FileAnswer> {
  const { db, now, headers, newId, settings } = call
  const words = await translateInto(languageOf(headers), texts.parentPage)
  const show = (title: string, text: string, more = '') => {
    // The school's start page has nothing for parents.
    const school = escapeHtml(findSchool(db).name)
    const page = plainPage(escapeHtml(title), `<p>${escapeHtml(text)}</p>${more}`, languageOf(headers), school)
    return new FileAnswer('text/html; charset=utf-8', Buffer.from(page), { headers: HEADERS })
  }
  const showDone = (parent: string, child: string) => {
    const app = settings.parentAppUrl
    const link = app ? `<p><a href="${escapeHtml(app)}">${escapeHtml(words.getApp)}</a></p>` : ''
    // Whoever was sent somebody else's link sees whose it is.
    return show(words.doneTitle, stringFormat(words.done, child), `<p><bdi>${escapeHtml(parent)}</bdi></p>${link}`)
  }
  const typed = name.slice(0, LONGEST_TITLE)
  const invitation = findInvitation(db, now, key)
  if (!invitation) {
    const confirmed = findConfirmed(db, key)
    if (!confirmed || (typed && typed !== confirmed.name)) return show(words.goneTitle, words.gone)
    return showDone(confirmed.name, confirmed.firstName)
  }
  if (!name) {
    const form = `<form method="post">
      <label>${escapeHtml(words.name)}<br />
        <input name="name" required maxlength="${LONGEST_TITLE}" autocomplete="name" /></label>
      <button>${escapeHtml(words.confirm)}</button>
    </form>`
    // Who was sent somebody else's link sees that the messages go there.
    const text = `${stringFormat(words.ask, invitation.firstName)} ${stringFormat(words.address, invitation.email)}`
    return show(words.title, text, form)
  }
  addParent(db, { ...invitation, id: newId(), name: typed }, key)
  return showDone(typed, invitation.firstName)
}
