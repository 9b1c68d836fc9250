import { RestClient } from '../rest/RestClient.ts'
import type { RefCode } from './RefCodeService.ts'

/** Classifications of questions, such as the depth of knowledge that they ask for. */
export const TaxonomyService = {
  findCategories: (taxonomyId: string) => find('/taxonomyCategory/findByTaxonomyId', taxonomyId),
  findSubCategories: (categoryId: string) => find('/taxonomySubCategory/findByTaxonomyCategoryId', categoryId),
}

function find(url: string, id: string): Promise<RefCode[]> {
  return RestClient.handle({ url, data: JSON.stringify({ id }) })
}
