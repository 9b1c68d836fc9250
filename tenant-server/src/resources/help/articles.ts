import { fixedId } from '../referenceData/fixedId.ts'

/** One short answer to a question that a teacher asks on some page. */
interface Article {
  /** The pages that offer it. */
  keywords: readonly string[]
  tags?: readonly string[]
  question: string
  answer: string
}

const ARTICLES: readonly Article[] = [
  {
    keywords: ['home-page', 'wheel'],
    question: 'Where do I find Orvanta on my desktop?',
    answer:
      'Orvanta floats above your other windows as a small round wheel. Touch it to open its ring, and touch it again to close the ring.',
  },
  {
    keywords: ['home-page', 'sign-in'],
    question: 'Why do I have to sign in again?',
    answer:
      'After a while without any work on the page your session ends, so that nobody else can use it at a shared display. Sign in again to go on.',
  },
  {
    keywords: ['home-page', 'sign-in'],
    question: 'How do I change the language?',
    answer:
      'The web application speaks the first language in your browser’s settings. Change it there, then load the page again.',
  },
]

export function articlesFor(keyword: string) {
  return toItems(
    ARTICLES.filter(({ keywords }) => keywords.includes(keyword)),
    keyword,
  )
}

export function articlesTagged(tag: string) {
  return toItems(
    ARTICLES.filter(({ tags }) => tags?.includes(tag)),
    '',
  )
}

function toItems(articles: readonly Article[], keyword: string) {
  return articles.map(({ question, answer, tags = [] }, sortSeq) => ({
    id: fixedId('help', question),
    sortSeq,
    keyword,
    context: 'web',
    description: question,
    metadata: tags.join(','),
    text: answer,
    url: '',
  }))
}
