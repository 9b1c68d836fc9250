import { fold } from '#foundation/locale/fold.ts'
import type { PagePlace } from '../../http/envelope.ts'
import type { Store, Value } from '../../store/Store.ts'
import { findProduct, type Product } from './products.ts'

/** What a search of the marketplace asks for; a missing or empty list doesn't narrow it. */
export interface ProductSearch {
  words: string
  objectTypes: readonly string[]
  priceTypes: readonly string[]
  publisherType?: string
  authorId?: string
  /** Of each list one id must belong to the product. */
  tags: readonly (readonly string[])[]
  lowestRating?: number
  featured: boolean
}

/** A list is one parameter, so that long ones make no long statements. */
const LIST = 'SELECT value FROM json_each(?)'

/** What is looked for, the longest words first. Each goes through every product's text, and some hold ten thousand. */
const [MOST_WORDS, LONGEST_WORD] = [8, 100]

/** One page of the products that a search finds, the newest first, and how many there are in all. */
export function searchProducts(db: Store, search: ProductSearch, place: PagePlace): { rows: Product[]; total: number } {
  const conditions = ["status = 'LISTED'"]
  const values: Value[] = []
  const narrow = (condition: string, value: Value) => {
    conditions.push(condition)
    values.push(value)
  }
  const among = (condition: string, list: readonly string[]) => list.length && narrow(condition, JSON.stringify(list))
  const [longest, ...words] = [...new Set(toSearchText(search.words).split(' '))]
    .sort((a, b) => b.length - a.length)
    .slice(0, MOST_WORDS)
    .map((word) => word.slice(0, LONGEST_WORD))
  // The cheap tests come first: the others are only made of what passes them.
  if (search.lowestRating !== undefined) narrow('average >= ?', search.lowestRating)
  if (search.publisherType) narrow('publisher_type = ?', search.publisherType)
  if (longest) narrow('instr(search_text, ?)', longest)
  among(`price_type IN (${LIST})`, search.priceTypes)
  among(`object_type IN (${LIST})`, search.objectTypes)
  for (const ids of search.tags) among(`seq IN (SELECT product_seq FROM product_tag WHERE tag_id IN (${LIST}))`, ids)
  among(`NOT EXISTS (${LIST} WHERE NOT instr(search_text, value))`, words)
  if (search.authorId) narrow('author_id = ?', search.authorId)
  if (search.featured) conditions.push('source_id IN (SELECT id FROM drive_entry WHERE featured = 1)')

  // The index holds all that a search compares, in the order of the list.
  const selection = `FROM product INDEXED BY product_by_date WHERE ${conditions.join(' AND ')}`
  const total = db.value<number>(`SELECT count(*) ${selection}`, ...values)!
  if (total === 0 && search.featured) return searchProducts(db, { ...search, featured: false }, place)
  const offset = place.pageNumber * place.pageSize
  const limit = Math.max(0, Math.min(place.pageSize, total - offset))
  const sql = `SELECT seq ${selection} ORDER BY published_at DESC LIMIT ? OFFSET ?`
  const rows = db.values<number>(sql, ...values, limit, offset).map((seq) => findProduct(db, seq, 'seq')!)
  return { rows, total }
}

export function findObjectTypes(db: Store): string[] {
  const sql = "SELECT DISTINCT object_type AS type FROM product WHERE status = 'LISTED' ORDER BY type"
  return db.values<string>(sql)
}

/** Searches find "être" by "etre", and "Fractions" by "fraction". */
export function toSearchText(text: string): string {
  return fold(text)
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim()
}
