import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import type { School } from '../../seed/schoolBasics.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import fractions from './drawings/fractions.svg?raw'
import frenchVerbs from './drawings/french-verbs.svg?raw'
import slope from './drawings/slope.svg?raw'
import waterCycle from './drawings/water-cycle.svg?raw'
import { toSearchText } from './products.ts'
import { saveReview } from './reviews.ts'

interface DemoProduct {
  name: string
  description: string
  objectType?: string
  /** The drawing on the cover. */
  cover: string
  by: 'teacher' | 'admin'
  subject: { NAME: string; ID: string }
  grades: readonly string[]
  /** In euros. */
  price?: number
  /** What the colleague says who didn't write it. */
  review?: readonly [stars: number, text: string]
  featured?: boolean
}

const PRODUCTS: readonly DemoProduct[] = [
  {
    name: 'Fractions: same slice, other name',
    description: 'Why three quarters and six eighths are the same amount of cake. With a short poll at the end.',
    cover: fractions,
    by: 'teacher',
    subject: SUBJECTS.MATHEMATICS,
    grades: ['4', '5'],
    review: [5, 'The cake made it click for the whole class.'],
    featured: true,
  },
  {
    name: 'The water cycle, step by step',
    description: 'Sun, cloud, rain and river: students put the steps in order and explain them to each other.',
    cover: waterCycle,
    by: 'admin',
    subject: SUBJECTS.GEOGRAPHY,
    grades: ['5', '6'],
    review: [4, 'Clear pictures. I added an experiment of my own.'],
    featured: true,
  },
  {
    name: 'How steep is the line?',
    description: 'Students change the slope of a line and say what happens to its equation.',
    cover: slope,
    by: 'teacher',
    subject: SUBJECTS.MATHEMATICS,
    grades: ['8', '9'],
    price: 2.5,
    review: [5, 'Worth it for the moving graph alone.'],
    featured: true,
  },
  {
    name: 'French verbs: être and avoir',
    description: 'The two verbs that every sentence needs, with a game of pairs.',
    cover: frenchVerbs,
    by: 'admin',
    subject: SUBJECTS.FRENCH,
    grades: ['6', '7'],
    review: [4, 'A good start to the year.'],
    featured: true,
  },
  {
    name: 'Fractions: a quick check',
    description: 'Ten questions on equal fractions, for the last minutes of a lesson.',
    objectType: 'ASSESSMENT',
    cover: fractions,
    by: 'teacher',
    subject: SUBJECTS.MATHEMATICS,
    grades: ['5'],
  },
]

/** A few resources that the demo school's own staff have published and reviewed. */
export function addDemoMarketplace({ db, files, now, teacherId, adminId }: DemoSchool): void {
  for (const [index, product] of PRODUCTS.entries()) {
    const [authorId, readerId] = product.by === 'teacher' ? [teacherId, adminId] : [adminId, teacherId]
    // Lists show the newest first, which is the order above.
    const productId = addProduct({ db, files, now: now - index * 1000 }, product, authorId)
    if (!product.review) continue
    const [rating, review] = product.review
    saveReview(db, { productId, accountId: readerId, rating, review, now })
  }
}

function addProduct({ db, files, now }: School, product: DemoProduct, authorId: string): string {
  const { name, description, objectType = 'LESSON', subject, price = 0 } = product
  const id = generateHouseId()
  const pictureId = files.add(product.cover, { type: 'image/svg+xml', name: `${name}.svg`, isPublic: true }).id
  db.run(
    `INSERT INTO product (id, object_id, object_type, name, description, search_text, author_id, publisher_type,
       price_type, amount, currency, featured, cover_card, thumbnail_id, published_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, 'TEACHERS', ?, ?, 'EUR', ?, ?, ?, ?)`,
    id,
    generateHouseId(),
    objectType,
    name,
    description,
    toSearchText(`${name} ${description} ${subject.NAME}`),
    authorId,
    price ? 'PAID' : 'FREE',
    price,
    product.featured ? 1 : 0,
    objectType === 'LESSON' ? JSON.stringify(toCoverCard(pictureId)) : null,
    pictureId,
    now,
  )
  const grades = EDUCATION_LEVELS.filter((level) => product.grades.includes(level.name)).map((level) => level.id)
  for (const tagId of [subject.ID, fixedId('language', 'en'), ...grades]) {
    db.run('INSERT INTO product_tag (product_id, tag_id) VALUES (?, ?)', id, tagId)
  }
  return id
}

function toCoverCard(pictureId: string) {
  return {
    id: generateHouseId(),
    styles: {
      width: 800,
      height: 600,
      backgroundColor: '#ffffff',
      backgroundImage: `url(/fundara/resource/downloadResourceFile?resourceId=${pictureId})`,
      backgroundSize: '100% 100%',
    },
    components: [],
  }
}
