/*
 * Lists what belongs to an item: the members of a pack, the resources of an assignment or the
 * people who share a folder. A pack's members are fetched from the server, while the other two
 * lists come with the item itself. Packs and assignments share one ordered list with its own
 * message for an empty one; people get an unordered list built from the same kind of line.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { post } from '#foundation/rest/post.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { colorOf, iconOf } from '../list/itemLabels.ts'
import type { DriveEntry, RawResource } from '../services/DriveResource.ts'
import type { PreviewProps } from './PreviewItem.ts'
import { PreviewMessage } from './PreviewMessage.tsx'

interface Member extends Pick<RawResource, 'name' | 'title' | 'objectType'> {
  type?: string
}

/** A pack by its members, in their order. */
export function DriveLearningPackPreview({ itemData }: PreviewProps) {
  // The item's own id stands in only where `categoryObjectId` is undefined; null would be kept.
  const { categoryObjectId = itemData.id, sourceType, serverRepoId } = itemData
  // The id is also the key of the loading. The large page size asks for the members in one go, as
  // nothing here fetches a second page.
  const { value: members, hasFailed } = useLoaded(categoryObjectId, () =>
    post<Member[]>('/drive/list', {
      categoryObjectId,
      sourceType: sourceType || undefined,
      serverRepoId,
      pageSize: 9999,
    }),
  )
  const { empty, membersFailed } = lang.drive.details.preview
  if (hasFailed) return <PreviewMessage icon="p-icon-warning" text={membersFailed} />
  // An empty array is truthy, so an empty pack reaches its message and the skeleton stands only
  // until an answer comes.
  return members ? (
    <Members members={members} whenEmpty={empty.pack} />
  ) : (
    <div className="ov-preview-sheet ov-skeleton" />
  )
}

export function AssignmentResourcesTab({ itemData }: PreviewProps<{ resources?: Member[] }>) {
  return <Members members={itemData.resources ?? []} whenEmpty={lang.drive.details.preview.empty.resources} />
}

/** Who else a shared folder belongs to. */
export function SharedCategoryUsersTab({ itemData }: PreviewProps<Pick<DriveEntry, 'users'>>) {
  // The person looking is left out, so a folder that lists nobody else shows the message.
  const others = itemData.users?.filter(({ personId }) => personId !== UserContext.user()?.id) ?? []
  if (others.length === 0)
    return <PreviewMessage icon="p-icon-user-group" text={lang.drive.details.preview.empty.users} />
  return (
    <ul className="ov-preview-list">
      {others.map(({ personId, name }) => (
        <Line key={personId} icon="p-icon-person" name={name} />
      ))}
    </ul>
  )
}

function Members({ members, whenEmpty }: { members: Member[]; whenEmpty: string }) {
  if (members.length === 0) return <PreviewMessage icon="p-icon-folder-open" text={whenEmpty} />
  return (
    <ol className="ov-preview-list">
      {members.map(({ name, title, type, objectType }, place) => {
        // An empty `type` gives way to `objectType`. Upper case makes "image" and "IMAGE" look up
        // the same icon and colour.
        const kind = (type || objectType)?.toUpperCase()
        // biome-ignore lint/suspicious/noArrayIndexKey: the same item may stand in it twice, and the list never changes
        return <Line key={place} icon={iconOf(kind)} color={colorOf(kind)} name={name || title} />
      })}
    </ol>
  )
}

function Line({ icon, color, name = '' }: { icon: string; color?: string; name?: string }) {
  return (
    <li className={color}>
      <span className={icon} aria-hidden />
      <span className="ov-cut" title={name} dir="auto">
        {name}
      </span>
    </li>
  )
}
