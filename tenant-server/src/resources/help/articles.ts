/*
 * Holds the table of help articles and turns the ones that fit a page or a tag into the items a
 * client gets. An article names only its topic; its texts stand in the string files under that
 * topic followed by `Question` and `Answer`. A new article therefore needs a row here and both
 * strings.
 */
import server from '#strings/en-US/server.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { fixedId } from '../referenceData/fixedId.ts'

/** One short answer to a question that a teacher asks on some page. */
interface Article {
  /** The pages that offer it. */
  keywords: readonly string[]
  tags?: readonly string[]
  /** What the keys of its texts begin with. */
  topic: keyof typeof server.help extends `${infer Topic}${'Question' | 'Answer'}` ? Topic : never
}

/**
 * The order of the rows is the order of the answer. For 'class-page' it gives roster 0, session 1
 * and deliver 2, as `sortSeq` counts within the chosen rows. If a key of `server.help` ended in
 * neither Question nor Answer, the type of `topic` would become `never` and no row would compile.
 */
const ARTICLES: readonly Article[] = [
  { keywords: ['home-page', 'wheel'], topic: 'wheel' },
  { keywords: ['home-page', 'sign-in'], topic: 'signIn' },
  { keywords: ['home-page', 'sign-in'], topic: 'language' },
  { keywords: ['class-page'], topic: 'roster' },
  { keywords: ['class-page'], topic: 'session' },
  { keywords: ['class-page', 'drive-page', 'assignment-builder'], topic: 'deliver' },
  { keywords: ['drive-page'], topic: 'upload' },
  { keywords: ['drive-page'], topic: 'share' },
  { keywords: ['marketplace'], topic: 'take' },
  { keywords: ['marketplace'], topic: 'publish' },
  { keywords: ['assignment-builder'], topic: 'turnIn' },
  { keywords: ['assessment-presenter'], topic: 'progress' },
  { keywords: ['assessment-presenter'], topic: 'lostConnection' },
  { keywords: ['reports'], topic: 'savedReport' },
  { keywords: ['edit-profile'], topic: 'password' },
  { keywords: ['setup'], topic: 'accounts' },
]

/**
 * A keyword that no row has gives an empty list, not an error.
 */
export function articlesFor(keyword: string, language?: string) {
  const offered = ARTICLES.filter(({ keywords }) => keywords.includes(keyword))
  return toItems(offered, keyword, language)
}

export function articlesTagged(tag: string, language?: string) {
  const tagged = ARTICLES.filter(({ tags }) => tags?.includes(tag))
  return toItems(tagged, '', language)
}

/**
 * The id is made from the English question even when the texts are translated, so an article has
 * one id in all languages; rewording that question changes it.
 */
async function toItems(articles: readonly Article[], keyword: string, language?: string) {
  const words = await translateInto(language, server.help)
  return articles.map(({ topic, tags = [] }, sortSeq) => ({
    id: fixedId('help', server.help[`${topic}Question`]),
    sortSeq,
    keyword,
    context: 'web',
    description: words[`${topic}Question`],
    metadata: tags.join(','),
    text: words[`${topic}Answer`],
    url: '',
  }))
}
