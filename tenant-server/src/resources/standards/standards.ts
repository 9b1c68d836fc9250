import { line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import { fixedId } from '../referenceData/fixedId.ts'

const JURISDICTION = { id: fixedId('jurisdiction', 'Starter standards'), name: 'Starter standards' }

/** A set of our own for schools that have imported none. */
const STANDARDS = ['Language and literacy', 'Mathematics', 'Science', 'Social studies'].map((title) => ({
  id: fixedId('standard', JURISDICTION.name, title),
  title,
}))

/** The learning standards that lessons and questions can name. */
export const standards = resource({
  'POST /tenantstandard/jurisdiction/findAll': {
    access: 'signed-in',
    body: pageQuery,
    answer: ({ body }) => slicePage([JURISDICTION], body),
  },
  'POST /tenantstandard/jurisdiction/standard/findAll': {
    access: 'signed-in',
    body: { jurisdictionId: line, ...pageQuery },
    answer: ({ body }) => slicePage(body.jurisdictionId === JURISDICTION.id ? STANDARDS : [], body),
  },
})
