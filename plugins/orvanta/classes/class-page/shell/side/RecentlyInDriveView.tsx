/*
 * Lists a few items from the drive, each as a link to its builder or to its place in the drive,
 * with a button to present it where that is possible. The base view does the loading, by the
 * filters and page size set in init; the methods here decide per item what it allows and draw the
 * rows. A click on an editable item goes through a question about shared use before the router
 * moves on.
 */
import type { MouseEvent, ReactNode } from 'react'
import { BUILDER_ROUTES, mayBuild, mayPresent } from '#drive/builderRoutes.ts'
import { confirmSharedEdit } from '#drive/details/questions.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { ResourceListView, type Row } from '#drive/list/ResourceListView.tsx'
import { ResourceThumb } from '#drive/list/ResourceThumb.tsx'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { presentToClass } from '../../delivered/presentToClass.ts'
import type { ClassInfo } from '../ClassInfo.ts'

/**
 * EDITABLE and PLAYABLE also decide what a row offers, whereas STUDENT only widens what is asked
 * for. Hence a row can show an image that has neither a builder nor a play button.
 */
const FILTERS = {
  EDITABLE: ['LESSON', 'ASSESSMENT', 'LEARNINGACTIVITY', 'NOTEBOOK'],
  PLAYABLE: ['LESSON', 'ASSESSMENT'],
  STUDENT: objectTypesOf(
    'LESSON',
    'ASSIGNMENT',
    'ASSESSMENT',
    'ORVANTA',
    'IMAGE',
    'AUDIO',
    'VIDEO',
    'DOCUMENT',
    'WEBPAGE',
    'WIDGET',
    'FLIPCHART',
    'UNKNOWN',
  ),
}

/** The three items that the user has changed last. A row leads to its builder, or else to its place in the drive. */
export class RecentlyInDriveView extends ResourceListView {
  /**
   * Declared only, so no field is created here. An ordinary field could be reset to undefined
   * after the base constructor has run, and lose a value set there.
   */
  declare classInfo?: ClassInfo

  override get elementCls(): string {
    return 'ov-recent-in-drive'
  }

  override init(options: object): void {
    // The options come last, so a caller can replace any of these settings, the limit of three
    // included.
    super.init({
      useContentFilters: true,
      contentFilters: [...FILTERS.STUDENT, ...FILTERS.EDITABLE],
      pagination: { type: 'MAX', pageSize: 3 },
      initialLoadOptions: { type: DRIVE_CONSTANTS.SEARCH_TYPES.QUERY },
      ...options,
    })
  }

  /**
   * Needs a type with a builder, the user's right to build it and, for a protected object, that
   * the user is its author and owner. A colleague's protected lesson therefore leads to the drive.
   */
  isEditable({ objectType, protectedObject, authorAndOwner }: ListedItem): boolean {
    return (
      FILTERS.EDITABLE.includes(objectType) && mayBuild(objectType) && (!protectedObject || Boolean(authorAndOwner))
    )
  }

  /**
   * Without a class there is nobody to present to. The play button in renderRow relies on this
   * check when it reads the class id.
   */
  isPlayable({ objectType }: ListedItem): boolean {
    return FILTERS.PLAYABLE.includes(objectType) && mayPresent(objectType) && Boolean(this.classInfo)
  }

  override _tplContent(): ReactNode {
    const { empty, goToDrive } = this.lang.class.teacher.dashboard.recent
    const { items, reads, hasFailed } = this.source
    // A failure replaces the whole content, the link to the drive included, with an offer to load
    // again.
    if (hasFailed) return <ListFailure failure={this.failure} onRetry={() => this.reload()} />
    return (
      <>
        {(items as Row[]).map((item) => this.renderRow(item))}
        {reads > 0 && items.length === 0 && <p className="ov-class-note">{empty}</p>}
        <a className="list-item mod-slim ov-class-link" href="#!/drive">
          {goToDrive}
        </a>
      </>
    )
  }

  private renderRow(item: Row): ReactNode {
    const { edit, play } = this.lang.class.teacher.dashboard.recent
    const isEditable = this.isEditable(item)
    // The builder takes the objectId, the drive the id of the entry. A lesson with id "entry" and
    // objectId "sum" leads to "/planner/sum" if editable, else to "/drive/itemId=entry".
    const route = isEditable ? `${BUILDER_ROUTES[item.objectType]}${item.objectId}` : `/drive/itemId=${item.id}`
    const handleClick = async (event: MouseEvent) => {
      // Links into the drive and clicks with a modifier key are left to the browser, so opening in
      // a new tab still works.
      if (!isEditable || event.ctrlKey || event.metaKey || event.shiftKey) return
      // Must come before the await: by the time the question is answered the browser would have
      // followed the link.
      event.preventDefault()
      if (await confirmSharedEdit(item, { justOpening: true })) AppRouter.navigate(route)
    }
    return (
      <div key={item.id} className="ov-recent-in-drive__row">
        <a
          className="list-item"
          href={`#!${route}`}
          title={isEditable ? stringFormat(edit, item.name) : item.name}
          onClick={handleClick}
        >
          <ResourceThumb item={item} width={56} />
          <span className="ov-class-row">
            <bdi className="ov-cut">{item.name}</bdi>
            <small>{DateFormatter.format(item.lastUpdatedOn, 'FROM_NOW')}</small>
          </span>
        </a>
        {this.isPlayable(item) && (
          <Button
            buttonType={3}
            icon="p-icon-play"
            tooltip={stringFormat(play, item.name)}
            action={() => presentToClass(item, this.classInfo!.classId)}
          />
        )}
      </div>
    )
  }
}
