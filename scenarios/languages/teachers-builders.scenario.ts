/*
 * Hands walkThrough the screens on which a teacher makes and plays material: the lesson builder
 * and presenter, the builders for assessments, item banks and activities, and a game. A route
 * leads to a screen, its mark is what shows that the screen stands, and views give the labels that
 * lead to further states, so 'Lesson Properties' comes after 'Open menu'.
 */
import { builderOf, entry, walkThrough } from '../support/walkThrough.ts'

const as = 'teacher'

walkThrough([
  {
    name: 'builder',
    as,
    route: builderOf('Fractions'),
    mark: '.ov-card-stage .ov-card-sheet',
    views: {
      menu: ['Open menu'],
      properties: ['Open menu', 'Lesson Properties'],
      theme: ['Open menu', 'Theme'],
      toolbox: ['Toolbox'],
      insert: ['Insert'],
      share: ['Share'],
    },
  },
  {
    name: 'presenter',
    as,
    route: ({ school }) => `presenter/${entry(school, 'Fractions').objectId}`,
    mark: '.session-code',
    views: { menu: ['Menu'], polls: ['Poll'], send: ['Send'] },
  },
  {
    name: 'assessment builder',
    as,
    route: builderOf('Nature and numbers'),
    mark: '.ov-rich-text',
    views: { menu: ['Open menu'], types: ['Question type'], import: ['Import'] },
  },
  {
    name: 'item bank',
    as,
    route: builderOf('Grade 5 questions'),
    mark: 'text=Grade 5 questions',
    views: { 'quick add': ['Quick add'], search: ['Search'] },
  },
  {
    name: 'activity builder',
    as,
    route: builderOf('Capitals'),
    mark: 'text=Paris',
    views: { menu: ['Open menu'], kinds: ['Change Activity'] },
  },
  {
    name: 'game',
    as,
    sizes: ['laptop', 'phone'],
    // Looked up by name in the school, so renaming 'Capitals' there breaks this route.
    route: ({ school }) => `activity-player/${entry(school, 'Capitals').objectId}`,
    mark: '.ov-game-stage [role=dialog][style*="translate(0px, 0px)"]',
  },
])
