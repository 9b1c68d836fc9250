/*
 * Turns one recent entity into a list row with title, icon, facts and, where given, a folder and a
 * crash note. The whole resource travels along as the row's data.
 */
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { ListItem } from '../../components/lists/ListItem.tsx'
import { ICON_TYPES } from '../../components/lists/ListItemIcon.tsx'
import type { RecentEntity } from '../../services/RecentEntitiesService.ts'
import { DateUtils } from '../../utils/DateUtils.ts'
import { titleOfFile } from '../../utils/fileName.ts'

export interface RecentResourcesListItemProps {
  resource: RecentEntity
  folder?: string
  onClick?: (resource: RecentEntity) => unknown
}

/**
 * Typed by `EntityKind`, so a new kind without an icon fails the type check.
 */
const icons: Record<EntityKind, string> = {
  lesson: 'p-icon-resource-icon-lesson',
  activity: 'p-icon-puzzle-piece',
  assessment: 'p-icon-resource-icon-assessment',
}

export function RecentResourcesListItem({ resource, folder, onClick }: RecentResourcesListItemProps) {
  const { accessDate, crashed, fileName, filePath, type } = resource
  const texts = i18n.components.panels.Apps
  // The filter drops an empty label or date, so that no separator is left standing alone.
  const facts = [texts[`${type}InfoLabel`], DateUtils.format(accessDate)].filter(Boolean).join(' · ')
  // A missing folder or crash note becomes an empty string, which keeps the description at three
  // entries in a fixed order.
  return (
    <ListItem
      title={filePath ? titleOfFile(filePath) : fileName}
      description={[facts, folder ?? '', crashed ? texts.crashedLessonLabel : '']}
      iconConfig={{ type: ICON_TYPES.RESOURCE, iconCls: icons[type] }}
      data={resource}
      onListItemClick={onClick}
      wrapperCls={crashed ? `k-${type} mod-crashed` : `k-${type}`}
    />
  )
}
