/*
 * Draws resources as a list of wide buttons, each with an icon, a name, its kind and the date of
 * its last change. The list passes one `disabled` flag and one handler to all its rows, and a row
 * answers a press with its own resource. The kind is worked out from the object type in a single
 * place and then drives both the style classes and the wording.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { getResourceIcon } from '#drive/services/getResourceIcon.ts'
import type { ResourceItem } from '#drive/services/ResourceListService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'

/**
 * The values do double duty as part of a class name and as keys of the texts: 'LEARNINGACTIVITY'
 * becomes 'activity', which gives `mod-activity k-activity` and `resourceTypes.activity`. A new
 * kind therefore needs a text of the same name. The key type admits `undefined` so that a resource
 * without a type can be looked up as well.
 */
const KINDS = new Map<string | undefined, 'lesson' | 'assessment' | 'activity'>([
  ['LESSON', 'lesson'],
  ['ASSESSMENT', 'assessment'],
  ['LEARNINGACTIVITY', 'activity'],
])

interface ResourceListProps {
  wrapperCls?: string
  resources?: readonly ResourceItem[]
  /**
   * Holds for the whole list, not for one row: while one resource is being dealt with, none of the
   * others can be pressed either.
   */
  disabled?: boolean
  onResourceClick?: (resource: ResourceItem) => unknown
}

/**
 * `memo` skips the drawing only while the props are the same objects, so an owner that makes a new
 * handler in each render has the list drawn again.
 */
export const OVOCMResourceList = memo(function OVOCMResourceList({
  wrapperCls,
  resources = [],
  disabled,
  onResourceClick,
}: ResourceListProps) {
  return (
    <ul className={clsx('ov-ocm-resource-list', wrapperCls)}>
      {resources.map((resource) => (
        <li key={resource.id}>
          <OVOCMResourceListItem resourceData={resource} disabled={disabled} onClick={onResourceClick} />
        </li>
      ))}
    </ul>
  )
})

interface ResourceListItemProps {
  resourceData: ResourceItem
  disabled?: boolean
  onClick?: (resource: ResourceItem) => unknown
}

export function OVOCMResourceListItem({ resourceData, disabled, onClick }: ResourceListItemProps) {
  const { name, objectType, protectedObject, lastUpdatedOn, hasAssessment } = resourceData
  const { resourceTypes, resourceMeta } = lang.elementOpenClass.myResources
  // An unknown type is no error. The row then has no kind class and no word for the kind, but
  // keeps its name, date and press.
  const kind = KINDS.get(objectType)
  // Counts for lessons only. An 'ASSESSMENT' with `hasAssessment` set keeps its plain wording and
  // gets no extra mark, while a lesson gets both the mark and the text for a lesson with an
  // assessment.
  const holdsAssessment = kind === 'lesson' && hasAssessment
  return (
    <button
      type="button"
      className={clsx(
        'ov-ocm-resource-list-action',
        protectedObject && 'mod-protected',
        kind && `mod-${kind} k-${kind}`,
      )}
      disabled={disabled}
      onClick={() => onClick?.(resourceData)}
    >
      <span className="object-icon" aria-hidden="true">
        <span className={getResourceIcon(objectType)} />
        {protectedObject && <span className="p-icon-lock" />}
        {holdsAssessment && <span className="ov-ocm-resource-list-action__unique-indicator" />}
      </span>
      {/* The blank keeps name and kind apart when they are read out. */}
      <strong className="ov-cut">{name}</strong>{' '}
      <span className="ov-muted ov-small">
        {holdsAssessment ? resourceTypes.lessonWithAssessment : kind && resourceTypes[kind]}
        <span className="ov-ocm-dot"> · </span>
        {resourceMeta.modified} <LocalizedDate format="lll">{lastUpdatedOn}</LocalizedDate>
      </span>
    </button>
  )
}
