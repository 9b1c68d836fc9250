/*
 * Shows the details of a selected account, role or band set without letting them be changed.
 * Accounts and roles are read again by id, and the objectType of the answer selects the view; a
 * band set is drawn straight from the item passed in. A role's view makes two further reads, its
 * holders page by page and the permission groups, and each part waits for its own answer.
 */
import { Awaited, DetailSection, Facts } from '#classes/class-page/shell/blocks.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { useLoadedPages } from '#foundation/components/useLoadedPages.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { BandSet, Permission, PermissionGroup, RoleRecord, UserRecord } from '#tenant-server/contract/setup.ts'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { People } from '../page/parts.tsx'
import { inPlainWords, joinNames } from './configItems.ts'
import { EntityAdminService } from './EntityAdminService.ts'

const HOLDERS_ON_A_PAGE = 10

type Entity = UserRecord | RoleRecord

/** An account or a role, as it is stored now. */
export function EntityDetailView({ item: { id, apiType } }: { item: Entity }) {
  // Only the id and type of the listed item are used, so values that have gone stale in the list
  // don't reach the view.
  const stored = useLoaded(id, () => EntityAdminService.getEntityById<Entity>(id, apiType))
  return (
    <Awaited answer={stored}>
      {(entity) => (entity.objectType === 'USER' ? <UserDetail user={entity} /> : <RoleDetail role={entity} />)}
    </Awaited>
  )
}

/**
 * When no grade levels are named, the set applies to all grades, and the text says so.
 */
export function PerformanceBandDetailView({ item }: { item: BandSet }) {
  const { bands } = lang.config
  return (
    <Facts
      facts={[
        [bands.gradeLevels, joinNames(item.gradeLevels) || bands.allGrades],
        [
          bands.bands,
          <ul key="bands" className="ov-setup-people ov-class-points">
            {item.performanceBands.map(({ id, label, gradeMin, gradeMax }) => (
              <li key={id}>
                {builtInName(label)}
                <span className="ov-num ov-muted">{stringFormat(bands.range, gradeMin, gradeMax)}</span>
              </li>
            ))}
          </ul>,
        ],
      ]}
    />
  )
}

const wordsFor = (permissions: Permission[]) => joinNames(inPlainWords(permissions))

/**
 * Roles, inclusions and exclusions are listed side by side; the permissions they add up to are not
 * worked out here. For the ways to sign in, an account with a password kept elsewhere and a
 * provider shows the provider alone.
 */
function UserDetail({ user }: { user: UserRecord }) {
  const { details, list } = lang.config
  const { labels } = lang.config.permissions
  // A password goes on working beside a provider, but not beside the school's directory.
  const waysIn = joinMeta(
    user.isGuest && details.asGuest,
    user.hasPassword && !user.isPasswordElsewhere && details.byPassword,
    user.externallyAuthorized && details.external,
  )
  return (
    <Facts
      facts={[
        [labels.userName, user.userName],
        [labels.email, user.emailAddress],
        [labels.userCode, user.userCode],
        [details.status, user.userStatus ? details.active : list.inactive],
        [details.signIn, waysIn],
        [labels.roles, joinNames(user.userRoles)],
        [labels.include, wordsFor(user.includes)],
        [labels.exclude, wordsFor(user.excludes)],
        [labels.publisher, user.userIsPublisher && lang.elementModal.yesLabel],
        [details.lastChanged, DateFormatter.format(user.lastModifiedDate, 'MONTH_DATE_YEAR')],
      ]}
    />
  )
}

function RoleDetail({ role }: { role: RoleRecord }) {
  const { details, permissions, list } = lang.config
  // The page passed on counts from 0, as getUsersWithRole expects, while Pagination counts from 1;
  // hence the added 1 at currentPage below.
  const holders = useLoadedPages((page) => EntityAdminService.getUsersWithRole(role.id, page, HOLDERS_ON_A_PAGE))
  // The key is a constant because the groups are the same whatever role is shown.
  const groups = useLoaded('groups', EntityAdminService.getAllPermissions)
  const groupNames: Record<string, string> = permissions.groups
  const isGranted = ({ id }: Permission) => role.permissions.some((granted) => granted.id === id)
  // Narrows a group to what this role grants, matched by id, before the names are joined. A group
  // of which nothing is granted still yields a row, with no permissions to name.
  const describeGroup = (group: PermissionGroup): [string, string] => [
    groupNames[group.id] ?? group.name,
    wordsFor(group.permissions.filter(isGranted)),
  ]
  // The number of pages comes from the count in the role record, not from the answer with the
  // holders. Twelve holders give 2 pages; ten give 1, and then no pagination is drawn.
  const totalPages = Math.ceil(role.userCount / HOLDERS_ON_A_PAGE)
  const term = stringFormat(list.heading, details.holders, role.userCount)
  return (
    <div className="ov-stack">
      {role.isFixed && <p className="ov-class-note">{details.fixedRole}</p>}
      <Awaited answer={holders}>
        {({ data = [] }) => <People term={term} people={data} empty={details.noHolders} />}
      </Awaited>
      {totalPages > 1 && (
        <Pagination totalPages={totalPages} currentPage={holders.page + 1} onPageClick={holders.turnTo} />
      )}
      <DetailSection title={permissions.labels.permissions}>
        <Awaited answer={groups}>{(all) => <Facts facts={all.map(describeGroup)} />}</Awaited>
      </DetailSection>
    </div>
  )
}
