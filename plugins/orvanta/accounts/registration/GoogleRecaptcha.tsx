/*
 * Loads Google's reCAPTCHA script on first use, draws the puzzle into a div and hands each token
 * to the caller. loadScript returns one promise that every mounted puzzle shares through a
 * variable of the module, so a remount adds no second script element. When the fetch fails, the
 * div is hidden behind an error and a retry button. An expired puzzle is reset before the caller
 * hears of it.
 */
import { useEffect, useEffectEvent, useRef } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FormError } from '../passwords/FormError.tsx'

const SCRIPT = 'https://www.google.com/recaptcha/api.js?onload=OVGRECAPTCHA&render=explicit'

interface Recaptcha {
  render(container: HTMLElement, settings: object): number
  reset(widgetId: number): void
}

interface GoogleRecaptchaProps {
  sitekey?: string
  onRespond: (token: string) => unknown
  onExpired?: () => unknown
}

let loading: Promise<Recaptcha> | undefined

/** The service's puzzle. Its script is fetched once for the page. */
export function GoogleRecaptcha({
  sitekey = AppConfig.getGoogleRecaptchaKey(),
  onRespond,
  onExpired,
}: GoogleRecaptchaProps) {
  const container = useRef<HTMLDivElement>(null)
  const widgetId = useRef<number>(undefined)
  const { value: service, hasFailed, reload } = useLoaded('script', () => (loading ??= loadScript()))
  const handleToken = useEffectEvent(onRespond)
  const handleExpiry = useEffectEvent(() => {
    service?.reset(widgetId.current!)
    onExpired?.()
  })
  useEffect(() => {
    // A container gets one widget. The effect may run again, but it finds the id and renders
    // nothing, even if the id is 0, since ??= tests for null and undefined alone. Before the
    // service has arrived the id stays undefined.
    widgetId.current ??= service?.render(container.current!, {
      hl: LocaleStore.getLanguageId(),
      sitekey,
      callback: (token: string) => handleToken(token),
      'expired-callback': () => handleExpiry(),
    })
  }, [service, sitekey])
  return (
    <>
      <div ref={container} className="grecaptcha" hidden={hasFailed} />
      {hasFailed && (
        <>
          <FormError text={lang.security.signUp.recaptchaFailed} />
          <Button text={lang.drive.list.retry} action={reload} />
        </>
      )}
    </>
  )
}

/** The service's own object stays a global: the rest of its script looks for it there. */
function loadScript(): Promise<Recaptcha> {
  return new Promise((resolve, reject) => {
    Reflect.set(window, 'OVGRECAPTCHA', () => {
      // The callback is needed for one load, so its global name is given back before the promise
      // resolves.
      Reflect.deleteProperty(window, 'OVGRECAPTCHA')
      resolve(Reflect.get(window, 'grecaptcha'))
    })
    const script = Object.assign(document.createElement('script'), { src: SCRIPT, async: true })
    script.addEventListener('error', () => {
      script.remove()
      // Without this, a retry would get the same rejected promise again and start no new fetch.
      loading = undefined
      reject(new Error('The script of reCAPTCHA could not be fetched'))
    })
    document.head.append(script)
  })
}
