import { Window } from 'happy-dom'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'

/** For modules that expect a page around them. What Node.js has itself stays. */
const page = new Window({ url: 'http://localhost/' })
for (const name of Object.getOwnPropertyNames(page)) {
  if (name in globalThis) continue
  Object.defineProperty(globalThis, name, { value: Reflect.get(page, name), configurable: true, writable: true })
}
Object.assign(globalThis, { window: globalThis })
Object.assign(lang, root)
