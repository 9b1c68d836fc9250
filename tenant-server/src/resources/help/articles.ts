import server from '#strings/en-US/server.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { fixedId } from '../referenceData/fixedId.ts'

/** One short answer to a question that a teacher asks on some page. */
interface Article {
  /** The pages that offer it. */
  keywords: readonly string[]
  tags?: readonly string[]
  /** What the keys of its texts begin with. */
  topic: 'wheel' | 'signIn' | 'language'
}

const ARTICLES: readonly Article[] = [
  { keywords: ['home-page', 'wheel'], topic: 'wheel' },
  { keywords: ['home-page', 'sign-in'], topic: 'signIn' },
  { keywords: ['home-page', 'sign-in'], topic: 'language' },
]

export function articlesFor(keyword: string, language?: string) {
  const offered = ARTICLES.filter(({ keywords }) => keywords.includes(keyword))
  return toItems(offered, keyword, language)
}

export function articlesTagged(tag: string, language?: string) {
  const tagged = ARTICLES.filter(({ tags }) => tags?.includes(tag))
  return toItems(tagged, '', language)
}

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
