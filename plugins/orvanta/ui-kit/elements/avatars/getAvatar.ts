import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'

/** Drawings from the icon set (see styles/LICENSE-lucide.txt), and speech bubbles of our own for the languages. */
const DRAWINGS = import.meta.glob<string>('./subjects/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** Subjects that share another one's picture. */
const SAME_AS: Record<string, string> = {
  ART_HISTORY: 'ART_DESIGN',
  THE_ARTS: 'ART_DESIGN',
  MOTHER_TONGUE: 'FOREIGN_LANGUAGES',
  MODERN_LANGUAGES: 'FOREIGN_LANGUAGES',
  POLITICS_LAW: 'LAW',
  LATVIAN_HISTORY: 'LATVIAN_LANGUAGE',
  SWEDISH_SECOND_LANG: 'SWEDISH',
}

const drawingOf = (name: string) => DRAWINGS[`./subjects/${SAME_AS[name] ?? name}.svg`]!

const PICTURES = new Map<string | undefined, string>(
  Object.values(SUBJECTS).map(({ ID, NAME }) => [ID, drawingOf(NAME)]),
)

/** The address of a subject's picture; every other id has the general one. */
export function getAvatar(subjectId?: string): string {
  return PICTURES.get(subjectId) ?? drawingOf('DEFAULT')
}
