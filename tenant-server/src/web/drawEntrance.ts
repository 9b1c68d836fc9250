import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import learner from '#strings/en-US/learner.json'
import { findLocale, translateInto } from '#strings/loadLocaleBundles.ts'
import { DRAWN_ENTRANCE, TYPED_CODE } from '../../contract/paths.ts'

/**
 * The form for the class's code as the application's own page will show it, so that a student types at once. The
 * application takes over what was typed, and this goes as soon as that shows anything.
 */
export async function drawEntrance(language: string | undefined, isSignedIn: boolean): Promise<string> {
  const locale = findLocale(language ?? '') ?? 'en'
  const { title, codeLabel, codeHint, next, haveAccount, signIn } = learner.join
  const english = { title, codeLabel, codeHint, next, haveAccount, signIn }
  const translated = Object.entries(await translateInto(locale, english, 'learner.join.'))
  const words = Object.fromEntries(translated.map(([key, text]) => [key, escapeHtml(text)])) as typeof english
  const comeBack = `document.cookie = '${REFERRER_COOKIE}=%2Froster; Path=/; Max-Age=86400; SameSite=Lax'`
  const account = `<p class="ov-learner-join__sign-in">${words.haveAccount} <a href="#!/login/role=student" onclick="${comeBack}">${words.signIn}</a></p>`
  return `<div id="${DRAWN_ENTRANCE}" class="ov-drawn" lang="${locale}" dir="${locale === 'ar' ? 'rtl' : 'ltr'}">
<div class="ov-learner-join"><main class="ov-card ov-learner-join__card">
<span class="p-icon-logo-orvanta" aria-hidden="true"></span>
<form class="ov-learner-join__step" novalidate>
<h1>${words.title}</h1>
<div class="form-row"><label for="drawn-code">${words.codeLabel}</label>
<input id="drawn-code" class="form-control ov-learner-join__code" autocapitalize="characters" dir="ltr" autofocus autocomplete="off" autocorrect="off" spellcheck="false" aria-describedby="drawn-code-note">
<p id="drawn-code-note" class="help-block">${words.codeHint}</p></div>
<button type="submit" class="ov-button button-primary mod-no-form-fill"><span class="ov-button__text">${words.next}</span></button>
</form>${isSignedIn ? '' : account}</main></div></div>
<script>(${keepUntilShown})(document.currentScript.previousElementSibling, '${TYPED_CODE}')</script>`
}

/** Runs in the page, where nothing else of this file is. */
function keepUntilShown(drawn: Element, typedCode: string): void {
  const form = drawn.querySelector('form')!
  addEventListener('pagehide', () => {
    if (drawn.isConnected) sessionStorage.setItem(typedCode, form.querySelector('input')!.value)
  })
  form.addEventListener('submit', (event) => {
    event.preventDefault()
    form.dataset.sent = ''
    const button = form.querySelector('button')!
    button.classList.add('mod-loading')
    button.setAttribute('aria-busy', 'true')
    button.insertAdjacentHTML('afterbegin', '<span class="mod-loading-container"></span>')
  })
  const watch = new MutationObserver(() => {
    if (!document.querySelector('#root > :not(.main-loading-ajax)')) return
    watch.disconnect()
    drawn.remove()
  })
  watch.observe(document, { childList: true, subtree: true })
}
