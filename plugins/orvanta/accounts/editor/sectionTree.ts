import { lang } from '#foundation/locale/lang.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { TreeItem } from './tree/CollapsibleTreeNode.tsx'

export type SectionKey = keyof typeof lang.user.editAccount.sections

/** The index of a group, and that of a section within it. */
export interface SectionPlace {
  main: number
  sub: number
}

export interface SectionNode extends TreeItem {
  id: SectionKey
  className: string
  displayActionButtons: boolean
  showProfilePreview: boolean
}

export interface SectionGroup extends TreeItem {
  header: true
  children: SectionNode[]
}

/** What decides which sections somebody has. */
export interface Audience {
  isStaff: boolean
  isPublisher: boolean
  hasPassword: boolean
  /** The school lets its users sell. */
  canSell: boolean
}

interface Row {
  id: SectionKey
  icon: string
  /** It is there when all of these hold. */
  needs: (keyof Audience)[]
  /** It has nothing to save. */
  onlyShows?: boolean
  /** The public page shows some of it. */
  isPublic?: boolean
}

const GROUPS: Record<keyof typeof lang.user.editAccount.groups, Row[]> = {
  account: [
    { id: 'EditSectionMyInformation', icon: 'person', needs: [], isPublic: true },
    { id: 'EditSectionSchoolClassroom', icon: 'whiteboard', needs: ['isStaff'], isPublic: true },
    { id: 'EditSectionSchools', icon: 'mortar-board', needs: ['isStaff'] },
    { id: 'EditSectionChangePassword', icon: 'lock', needs: ['hasPassword'] },
    { id: 'EditSectionNotifications', icon: 'bell', needs: ['isStaff'] },
    { id: 'EditSectionConnectCode', icon: 'chain', needs: ['isStaff'], onlyShows: true },
  ],
  marketplace: [
    { id: 'PurchaseHistoryView', icon: 'shopping-cart', needs: ['isStaff'], onlyShows: true },
    { id: 'PublishedItemsView', icon: 'upload', needs: ['isStaff'], onlyShows: true },
    { id: 'EditVendorAccount', icon: 'envelope', needs: ['isStaff', 'canSell'] },
    { id: 'ViewSalesAndEarnings', icon: 'line-chart', needs: ['isStaff', 'canSell'], onlyShows: true },
    { id: 'PayoutInformation', icon: 'bar-chart-o', needs: ['isStaff', 'canSell'], onlyShows: true },
  ],
  company: [
    { id: 'EditSectionCompanyInfo', icon: 'flag', needs: ['isPublisher'], isPublic: true },
    { id: 'EditSectionCompanyAvatar', icon: 'photo', needs: ['isPublisher'], isPublic: true },
  ],
}

/** The sections that somebody has. A place that names none of them selects the first. */
export function getEditSectionsTree(audience: Audience, current: SectionPlace): SectionGroup[] {
  const texts = lang.user.editAccount
  const toNode = ({ id, icon, onlyShows, isPublic }: Row, sortSeq: number): SectionNode => ({
    id,
    text: texts.sections[id],
    icon: `p-icon-${icon}`,
    className: `mod-${id}`,
    sortSeq,
    // A student's own information is the school's to change.
    displayActionButtons: !onlyShows && (audience.isStaff || id !== 'EditSectionMyInformation'),
    showProfilePreview: Boolean(isPublic) && audience.isStaff,
  })
  const groups = Object.entries(GROUPS)
    .map(([id, rows]): SectionGroup => {
      const children = rows.filter(({ needs }) => needs.every((need) => audience[need])).map(toNode)
      return { id, text: Reflect.get(texts.groups, id), header: true, children }
    })
    .filter(({ children }) => children.length > 0)
  const selected = groups[current.main]?.children[current.sub] ?? groups[0]!.children[0]!
  selected.isSelected = true
  return groups
}

export function findPlace(tree: readonly SectionGroup[], id: string): SectionPlace {
  const main = tree.findIndex(({ children }) => children.some((node) => node.id === id))
  return { main, sub: tree[main]?.children.findIndex((node) => node.id === id) ?? -1 }
}

/** Reads the place that an address names, however it was escaped. Anything else is the first. */
export function readPlace(value: unknown): SectionPlace {
  const place = typeof value === 'string' ? parse(value) : value
  const { main, sub } = isPlainObject(place) ? place : { main: 0, sub: 0 }
  return typeof main === 'number' && typeof sub === 'number' ? { main, sub } : { main: 0, sub: 0 }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(decodeURIComponent(text))
  } catch {
    return undefined
  }
}
