import { type PagePlace, page } from '../../http/envelope.ts'
import { resource } from '../../http/resource.ts'
import { fixedId } from '../referenceData/fixedId.ts'

const JURISDICTION = { id: fixedId('jurisdiction', 'Starter standards'), name: 'Starter standards' }

/** A set of our own for schools that have imported none. */
const STANDARDS = ['Language and literacy', 'Mathematics', 'Science', 'Social studies'].map((title) => ({
  id: fixedId('standard', JURISDICTION.name, title),
  title,
}))

const PAGING = { pageNumber: 'number?', pageSize: 'number?' } as const

/** The learning standards that lessons and questions can name. */
export const standards = resource({
  'POST /tenantstandard/jurisdiction/findAll': {
    access: 'signed-in',
    body: PAGING,
    answer: ({ body }) => paged([JURISDICTION], body),
  },
  'POST /tenantstandard/jurisdiction/standard/findAll': {
    access: 'signed-in',
    body: { jurisdictionId: 'text', ...PAGING },
    answer: ({ body }) => paged(body.jurisdictionId === JURISDICTION.id ? STANDARDS : [], body),
  },
})

function paged(items: unknown[], { pageNumber = 0, pageSize = items.length }: Partial<PagePlace>) {
  const start = pageNumber * pageSize
  return page(items.slice(start, start + pageSize), { pageNumber, pageSize }, items.length)
}
