/*
 * Starts the gallery page: it reads language, direction and an optional element name from the
 * address, loads the gallery files and draws a section for each sample, with an index of links.
 * The order counts, because the texts must be in lang before any element's module runs. That is
 * why Section and the galleries are imported dynamically, after the locale is set.
 */
import '../styles/index.css'
import '../styles/right-to-left.css'
import './gallery.css'
import { createRoot } from 'react-dom/client'
import { composeWords } from '#foundation/events/composeWords.ts'
import { countPresses } from '#foundation/events/countPresses.ts'
import { lang } from '#foundation/locale/lang.ts'
import { setDateLocale } from '#foundation/utils/dates.ts'
import { root as texts } from '#strings/root.ts'
import { startTracking } from '../legacy/touch/startTracking.ts'
import type { Gallery } from './gallery.ts'

startTracking()
composeWords()
countPresses()

const address = new URLSearchParams(location.search)
const language = address.get('lang') ?? 'en'
document.documentElement.lang = language
document.documentElement.dir = address.get('dir') ?? 'ltr'

await setDateLocale(language)
// Before the elements load: some read their texts at once.
Object.assign(lang, texts)
const { Section } = await import('./Section.tsx')
/**
 * Gives a loader for each file, not the module, so none of them runs before load is called below.
 */
const files = import.meta.glob<Gallery>('../../**/*.gallery.tsx', { import: 'default' })
const galleries = await Promise.all(Object.values(files).map((load) => load()))
/**
 * Samples are merged by name: if two files use the same one, the later file's sample replaces the
 * earlier.
 */
const all = Object.entries(Object.assign({}, ...galleries) as Gallery)
const wanted = address.get('kit')
/**
 * With kit=ExitButton in the query only that section is drawn; an unknown name leaves just the
 * heading.
 */
const samples = wanted ? all.filter(([name]) => name === wanted) : all
createRoot(document.getElementById('root')!).render(
  <main className="gallery">
    <h1>Orvanta UI kit</h1>
    <nav className="gallery-index" aria-label="Elements">
      {samples.map(([name]) => (
        <a key={name} href={`#${name}`}>
          {name}
        </a>
      ))}
    </nav>
    {samples.map(([name, sample]) => (
      <Section key={name} name={name} sample={sample} />
    ))}
  </main>,
)
