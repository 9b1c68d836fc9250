import './foundation/boot/fallbacks.ts'
import './foundation/boot/memoryStorage.ts'
import './ui-kit/styles/index.css'
// The school sends this page drawn, before any of its code is there.
import './classes/learner/join/join.css'
import { createRoot } from 'react-dom/client'
import { AppLoader, askForUser, LocaleLoader, OrvantaLoader, OrvantaUserLoader } from '#foundation/boot/index.ts'
import { composeWords } from '#foundation/events/composeWords.ts'
import { countPresses } from '#foundation/events/countPresses.ts'
import { namePrints } from '#foundation/events/namePrints.ts'
import { cameraViews } from '#foundation/hosts/cameraViews.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { tellBounds } from '#foundation/notices/tellBounds.ts'
import { retryMedia } from '#foundation/rest/retryMedia.ts'
import { Bundle, prefetch } from '#foundation/routing/Bundle.tsx'
import { tellNewVersion } from '#foundation/routing/newVersion.ts'
import { showWork } from '#ui-kit/elements/states/showWork.ts'
import { keepFocus } from '#ui-kit/focus/keepFocus.ts'
import { startTracking } from '#ui-kit/legacy/touch/startTracking.ts'

cameraViews.load = () => import('#ui-kit/legacy/camera/index.ts')

startTracking()
composeWords()
countPresses()
keepFocus()
namePrints()
showWork()
retryMedia(window)
tellBounds()
tellNewVersion()

const loadPages = () => import('./routes.tsx')

/**
 * The list of pages and the home page come while the language and the user are looked up: they read no texts before they are
 * drawn. All other pages are loaded later, and may.
 */
async function loadLocale(): Promise<void> {
  void askForUser()
  prefetch(loadPages)
  await LocaleLoader()
  if (LocaleStore.isRTL()) await import('./ui-kit/styles/right-to-left.css')
}

const loadUser = () => OrvantaUserLoader(async (user) => (await import('#frame/prepareUser.ts')).prepareUser(user))

createRoot(document.getElementById('root')!).render(
  <AppLoader
    localeLoader={loadLocale}
    userLoader={loadUser}
    appLoader={OrvantaLoader}
    render={() => <Bundle load={loadPages} preloader />}
  />,
)
