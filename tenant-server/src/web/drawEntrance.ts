/*
 * Draws the form for a class code on the server, together with a script that works before the
 * application has loaded. `drawEntrance` collects translated words from three areas, picks the
 * links that suit the user and has `drawnPage` wrap the result. `keepTyped` is put into the page
 * as source text and called there with the form and a storage key. Through session storage it
 * restores the code and its sent state after a reload.
 */
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { nameOrLogin } from '#foundation/users/userNames.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import google from '#strings/en-US/google.json'
import learner from '#strings/en-US/learner.json'
import tws from '#strings/en-US/tws.json'
import { DRAWN_ENTRANCE, TYPED_CODE } from '../../contract/paths.ts'
import { drawnPage, drawnWords } from './drawnPage.ts'

export type EntranceUser = Parameters<typeof nameOrLogin>[0] & { userType?: string }

/**
 * The form for the class's code as the application's own page will show it, so that a student types at once. The
 * application takes over what was typed.
 */
export async function drawEntrance(language: string | undefined, user?: EntranceUser): Promise<string> {
  const { title, codeLabel, codeHint, next, haveAccount, signIn } = learner.join
  // Only the texts named here are translated and escaped.
  const english = { title, codeLabel, codeHint, next, haveAccount, signIn }
  const words = await drawnWords(language, english, 'learner.join.')
  const { home } = await drawnWords(language, { home: tws.header.home }, 'tws.header.')
  // Set on the click, before the link is followed. The value is `/roster` in encoded form, and it
  // lasts 86,400 seconds, which is one day.
  const comeBack = `document.cookie = '${REFERRER_COOKIE}=%2Froster; Path=/; Max-Age=86400; SameSite=Lax'`
  const account = `${words.haveAccount} <a href="#!/login/role=student" onclick="${comeBack}">${words.signIn}</a>`
  const { structure, notYouBtn } = await drawnWords(language, google.userEmail, 'google.userEmail.')
  // Built for everyone but inserted only for a student. The name is a user's own text and must be
  // escaped. `data-press` names the element that `drawnPage` clicks in the application once that
  // has taken over.
  const student = `<p class="ov-learner-join__sign-in">${stringFormat(structure, escapeHtml(nameOrLogin(user)))}
<button type="button" class="mod-link-styles" data-press=".ov-learner-join__not-you">${notYouBtn}</button></p>`
  const isStudent = user?.userType === 'STUDENT'
  const html = `<div class="ov-learner-join"><main class="ov-card ov-learner-join__card">
<span class="p-icon-logo-orvanta" aria-hidden="true"></span>
<form id="${DRAWN_ENTRANCE}" class="ov-learner-join__step" novalidate>
<h1>${words.title}</h1>
<div class="form-row"><label for="drawn-code">${words.codeLabel}</label>
<input id="drawn-code" class="form-control ov-learner-join__code" autocapitalize="characters" dir="ltr" autofocus autocomplete="off" autocorrect="off" spellcheck="false" aria-describedby="drawn-code-note">
<p id="drawn-code-note" class="help-block">${words.codeHint}</p></div>
<button type="submit" class="ov-button button-primary mod-no-form-fill"><span class="mod-loading-container" hidden></span><span class="ov-button__text">${words.next}</span></button>
</form>
${isStudent ? student : ''}
<p class="ov-learner-join__sign-in">${user ? `<a href="#!/">${home}</a>` : account}</p></main></div>
<script>(${keepTyped})(document.getElementById('${DRAWN_ENTRANCE}'), '${TYPED_CODE}')</script>`
  return drawnPage(language, html)
}

/** Runs in the page, where nothing else of this file is. What was typed outlasts the page, which may have to load again. */
function keepTyped(form: HTMLFormElement, typedCode: string): void {
  const field = form.querySelector('input')!
  const button = form.querySelector('button')!
  const showSent = (isSent: boolean) => {
    button.classList.toggle('mod-loading', isSent)
    button.setAttribute('aria-busy', String(isSent))
    button.querySelector<HTMLElement>('.mod-loading-container')!.hidden = !isSent
  }
  const keep = (isSent: boolean) => {
    showSent(isSent)
    sessionStorage.setItem(typedCode, JSON.stringify({ code: field.value, isSent }))
  }
  // Typing after a submit marks the code as not sent again and ends the loading state.
  field.addEventListener('input', () => keep(false))
  form.addEventListener('submit', (event) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault()
    keep(true)
  })
  // With nothing stored, the text `null` is parsed to null and the field stays as it is.
  const kept = JSON.parse(sessionStorage.getItem(typedCode) ?? 'null') as { code: string; isSent: boolean } | null
  if (!kept) return
  field.value = kept.code
  showSent(kept.isSent)
}
