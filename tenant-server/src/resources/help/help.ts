/*
 * Answers public questions for help by page keyword or by tag, taking the language from the
 * request's headers and leaving choice and translation to the article table.
 */
import { line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { resource } from '../../http/resource.ts'
import { articlesFor, articlesTagged } from './articles.ts'

export const help = resource({
  'GET /help/findByKeyword': {
    access: 'public',
    query: { keyword: line },
    answer: ({ query, headers }) => articlesFor(query.keyword, languageOf(headers)),
  },
  'GET /help/findByTag': {
    access: 'public',
    query: { tag: line },
    answer: ({ query, headers }) => articlesTagged(query.tag, languageOf(headers)),
  },
})
