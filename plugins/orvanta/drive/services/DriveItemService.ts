import { post } from '#foundation/rest/post.ts'
import type { DriveItemDetails, RawResource } from './DriveResource.ts'

/** An item with its details; a pack or unit with its `resources`, a course with its `units`. */
export type ItemDetail = RawResource &
  DriveItemDetails & { id: string; resources?: RawResource[]; units?: RawResource[] }

/** What the builders of packs and courses do with their members. */
export const DriveItemService = {
  getItemDetail: (id: string) => post<ItemDetail>('/drive/getItemDetail', { id }),
  /** Appends a new, empty item of the record's `objectType`. */
  createEmptyItem: (record: object, parentId: string) =>
    post<ItemDetail>('/drive/createEmptyItem', { ...record, parentId }),
  updateItemDetail: (record: { id?: string }) => post<ItemDetail>('/drive/updateItemDetail', record),
  updateItemsOrder: (order: { categoryObjectId: string; sortSeq: number }[]) => post('/drive/updateItemsOrder', order),
  removeItem: (id: string) => post('/drive/removeItem', { id }),
}
