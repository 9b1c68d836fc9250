/*
 * Hands walkThrough the screens around a teacher's daily work: sign-in, home, drive, marketplace,
 * account and school setup. Fixed routes do for these, except for the product page, whose id is
 * queried from the school.
 */
import { first, walkThrough } from '../support/walkThrough.ts'

/**
 * Picked up by the shorthand `as` in the entries below. Sign-in leaves it out, and setup names the
 * admin instead.
 */
const as = 'teacher'

walkThrough([
  { name: 'sign-in', sizes: ['phone'], route: 'login', mark: '.ov-account-form h1' },
  {
    name: 'home',
    as,
    route: '',
    mark: 'text=Fractions',
    views: { user: ['Maya Lindqvist'], help: ['Help'], 'open class': ['Connected class'] },
  },
  {
    name: 'drive',
    as,
    route: 'drive',
    mark: 'text=Animals in French',
    views: { new: ['New'], filter: ['Filter'], details: ['Fractions'], actions: ['More options'] },
  },
  { name: 'marketplace', as, route: 'marketplace', mark: 'text=How steep is the line?' },
  {
    name: 'product',
    as,
    route: first("SELECT 'product/itemId=' || id AS route FROM product WHERE name LIKE 'Fractions%'"),
    mark: 'main h1',
    views: { review: ['Write a review'] },
  },
  {
    name: 'account',
    as,
    route: 'edit-profile',
    mark: '[name=firstName]',
    views: { school: ['School and classroom'], password: ['Password'], notifications: ['Notifications'] },
  },
  {
    name: 'setup',
    as: 'admin',
    route: 'setup',
    mark: '.ov-setup-row',
    views: { new: ['New'], roles: ['Roles'], providers: ['Sign-in providers'] },
  },
])
