/*
 * Serves the fixed lists of this folder over HTTP, without a database. Each route hands the id it
 * receives to a lookup in a map built at load time, or returns a whole list.
 */
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { statesOf } from './countries.ts'
import { EDUCATION_LEVELS, REFERENCE_CODES } from './referenceCodes.ts'
import { SUBJECT_LIST } from './subjects.ts'
import { categoriesOf, subCategoriesOf } from './taxonomies.ts'

/** The lists from which pickers offer their entries. Sign-up forms read them too, so they are open to everybody. */
export const referenceData = resource({
  'POST /referenceType/findReferenceCodesByTypeId': {
    access: 'public',
    body: { referenceTypeId: line },
    // Only this route refuses an id it does not know. The taxonomy and state routes answer with an
    // empty list instead, since their lookups fall back to one.
    answer: ({ body }) => {
      const codes = REFERENCE_CODES.get(body.referenceTypeId)
      if (!codes) throw refusal(400, 'error.reference.type.unknown').at('referenceTypeId')
      return codes
    },
  },
  'POST /taxonomyCategory/findByTaxonomyId': {
    access: 'public',
    body: { id: line },
    answer: ({ body }) => categoriesOf(body.id),
  },
  'POST /taxonomySubCategory/findByTaxonomyCategoryId': {
    access: 'public',
    body: { id: line },
    answer: ({ body }) => subCategoriesOf(body.id),
  },
  'GET /state/country/:id/list': { access: 'public', answer: ({ params }) => statesOf(params.id) },
  'POST /subject/findAllSubjects': { access: 'public', answer: () => SUBJECT_LIST },
  'POST /educationLevel/findAllEducationLevels': { access: 'public', answer: () => EDUCATION_LEVELS },
})
