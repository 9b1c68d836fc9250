import { lang } from '../locale/lang.ts'
import { clearErrors, showNotice } from '../notices/showNotice.ts'
import { mayLeavePage, reloadPage } from './guardLeaving.ts'

let isTold = false

/**
 * A page that has been open for several updates of the school finds no more pieces of its own version there. Whatever
 * such a piece was for, this says that the page has to be loaded afresh, in place of a failure.
 */
export function tellNewVersion(): void {
  addEventListener('vite:preloadError', async () => {
    if (isTold || !(await isOutdated()) || isTold) return
    // They tell of a connection that is fine.
    clearErrors()
    show()
  })
}

function show(): void {
  const { title: text, load } = lang.core.newVersion
  // Whoever stays for what isn't saved yet finds it again.
  const onClick = async () => (await loadNewVersion()) || isTold || show()
  const onHidden = () => {
    isTold = false
  }
  isTold = true
  showNotice({ text, action: { text: load, onClick }, onHidden, isLasting: true })
}

/** Whether the school has another version by now than this page is of. */
export async function isOutdated(): Promise<boolean> {
  const own = describedIn(document)
  if (!own) return false
  try {
    const answer = await fetch(location.pathname, { cache: 'no-store' })
    const there = describedIn(new DOMParser().parseFromString(await answer.text(), 'text/html'))
    return there !== undefined && there !== own
  } catch {
    return false
  }
}

/** Once all that has something to lose agrees. */
export async function loadNewVersion(): Promise<boolean> {
  const isAgreed = await mayLeavePage()
  if (isAgreed) reloadPage()
  return isAgreed
}

const describedIn = (page: Document) => page.querySelector<HTMLMetaElement>('meta[name=description]')?.content
