import { line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { articlesFor, articlesTagged } from './articles.ts'

export const help = resource({
  'GET /help/findByKeyword': {
    access: 'public',
    query: { keyword: line },
    answer: ({ query }) => articlesFor(query.keyword),
  },
  'GET /help/findByTag': {
    access: 'public',
    query: { tag: line },
    answer: ({ query }) => articlesTagged(query.tag),
  },
})
