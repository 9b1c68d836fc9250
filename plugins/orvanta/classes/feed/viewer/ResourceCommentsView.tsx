/*
 * Wraps the comment list in a legacy view. The view keeps the item from load, renders an empty
 * element, and fills it with a read-only list once that element exists.
 */
import type { ReactNode } from 'react'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { LegacyCommentList } from '../comments/LegacyCommentList.tsx'

/** The comments on an item, to read. */
export class ResourceCommentsView extends LegacyView {
  /**
   * With "declare" these fields emit no code, so they can't reset to undefined what a base
   * constructor has set.
   */
  declare item?: { id?: string }
  declare commentList?: LegacyCommentList
  declare commentsDOM?: HTMLElement

  override load(item?: { id?: string }): void {
    this.item = item
  }

  override afterRender(): void {
    super.afterRender()
    const commentType = LegacyCommentList.CONTEXT_TYPES.RESOURCE
    this.commentList = new LegacyCommentList({
      item: this.item,
      commentType,
      commentsAllowed: false,
      pagination: { pageSize: 5 },
    })
    void this.commentList.render(this.commentsDOM)
  }

  override destroy(): void {
    // The view made the list itself, so it also has to end it.
    this._destroyProperty(this.commentList)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    return <div {...bind(this, { element: 'commentsDOM' })} />
  }
}
