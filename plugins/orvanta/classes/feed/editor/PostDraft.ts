import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import type { Attachment as ChosenResource } from '#drive/choosers/ResourceModal.tsx'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { thumbnailPath } from '#drive/services/fileAddresses.ts'
import { ResourceListService } from '#drive/services/ResourceListService.ts'
import type { UploadedFile } from '#drive/uploads/FileService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { explain, reasonOf } from '#foundation/notices/showRefusal.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { ATTACHMENT_FILE_DATA, LARGEST_ATTACHMENT } from '#tenant-server/contract/feed.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { ATTACHMENT_STATUSES, fileToObjectType, hasFailed, kindOfObjectType } from '../attachments/AttachmentConst.ts'
import { ActivityFeedController, type EditedPost, type NewPost } from '../model/ActivityFeedController.ts'
import { type Attachment, AttachmentSchema, type FeedMember, type FeedPost } from '../model/feedRecords.ts'
import { findTypedAddresses, type TextChange } from './describeText.ts'

const { UPLOADING, UPLOAD_COMPLETE, UPLOAD_FAILED, UPLOAD_FAILED_FILE_TOO_LARGE, POSTED } = ATTACHMENT_STATUSES

/** These refer to what is stored already. */
const needsNoUpload = (type?: string) => isOfKind(type, 'LEARNING_ACTIVITY', 'ORVANTA', 'WEBPAGE')

/** What there is to keep of a new post that isn't sent yet. */
export type BegunPost = Pick<PostDraft, 'text' | 'rawContent' | 'exceedLimit' | 'attachmentList' | 'correlationId'> & {
  recipients?: FeedMember[]
}

/** A post that is being written or edited, with the state of each of its uploads. */
export class PostDraft {
  text = ''
  rawContent = ''
  exceedLimit = false
  attachmentList: Attachment[] = []
  /** Ties the uploads of one post together. */
  correlationId = generateHouseId()
  errorMsg = ''
  /** Stands among the recipients, but isn't one yet. */
  typedRecipient = ''
  isSending = false
  showTooManyAttachmentsModal = false
  /** Counts the texts that have been sent, each of which leaves a fresh field. */
  round = 0
  /** Those of a new post until its author chooses. */
  defaultRecipients: FeedMember[] = []
  private chosenRecipients: FeedMember[] | undefined = undefined
  /** They aren't attached again, also after their attachment has been removed. */
  private typedAddresses = new Set<string>()
  readonly edited: FeedPost | undefined

  constructor(edited?: FeedPost, begun?: BegunPost) {
    this.edited = edited
    if (edited) {
      this.text = edited.text ?? ''
      this.rawContent = TextUtils.get(this.text).trim()
      this.attachmentList = edited.attachments.attachmentList
      this.correlationId = edited.attachments.correlationId || this.correlationId
      this.chosenRecipients = edited.recipients
      this.typedAddresses = new Set(findTypedAddresses(`${this.text} `))
    }
    if (begun) {
      this.follow(begun)
      // Their page has gone, and the files with it.
      for (const { id, status } of this.attachmentList) if (status === UPLOADING) this.fail(id, undefined)
    }
    const records = { attachmentList: observableRef, defaultRecipients: observableRef, chosenRecipients: observableRef }
    makeAutoObservable<this, 'chosenRecipients' | 'typedAddresses'>(
      this,
      { ...records, edited: false, typedAddresses: false },
      { autoBind: true },
    )
  }

  get begun(): BegunPost {
    const { text, rawContent, exceedLimit, attachmentList, correlationId, chosenRecipients: recipients } = this
    return { text, rawContent, exceedLimit, attachmentList, correlationId, recipients }
  }

  get recipients(): FeedMember[] {
    return this.chosenRecipients ?? this.defaultRecipients
  }

  get disableAttachButtons(): boolean {
    return this.isSending || this.isFull
  }

  /** Whether closing it would lose anything. */
  get hasChanges(): boolean {
    const { edited } = this
    if (!edited) return this.hasContent
    const idsOf = (list: Attachment[]) => list.map(({ id }) => id).join()
    return this.text !== (edited.text ?? '') || idsOf(this.sendable) !== idsOf(edited.attachments.attachmentList)
  }

  get canPost(): boolean {
    // What has failed is taken out by the author, who would otherwise believe that it went along.
    const isWhole = this.attachmentList.every((one) => one.status !== UPLOADING && !hasFailed(one))
    const isAddressed = this.recipients.length > 0 && !this.typedRecipient
    return this.hasChanges && this.hasContent && isAddressed && !this.exceedLimit && isWhole
  }

  set(changes: Partial<Pick<PostDraft, 'defaultRecipients' | 'showTooManyAttachmentsModal'>>): void {
    Object.assign(this, changes)
  }

  /** Another tab has written on, or has sent or emptied it. */
  follow(begun?: BegunPost): void {
    if (begun) {
      const { recipients: chosenRecipients, ...fields } = begun
      Object.assign(this, { ...fields, chosenRecipients })
      for (const address of findTypedAddresses(this.text)) this.typedAddresses.add(address)
    } else if (this.hasChanges) this.clear(this.text, this.recipients)
  }

  chooseRecipients(recipients: FeedMember[]): void {
    this.chosenRecipients = recipients
  }

  /**
   * A post may have been begun days ago. Whoever can't be written to any more is no longer a recipient: for one of them
   * the school would refuse the post to all.
   */
  keepRecipientsAmong(members: readonly FeedMember[]): void {
    this.chosenRecipients = this.chosenRecipients?.filter(({ id }) => members.some((member) => member.id === id))
  }

  typeRecipient(text: string): void {
    this.typedRecipient = text.trim()
  }

  changeText({ content, rawContent, exceedLimit }: TextChange): void {
    Object.assign(this, { text: content, rawContent, exceedLimit })
    // What is begun in an empty field is another post, also where one was sent whose answer never came.
    if (!this.edited && !this.hasContent) this.correlationId = generateHouseId()
    for (const address of findTypedAddresses(content)) {
      if (this.typedAddresses.has(address)) continue
      this.typedAddresses.add(address)
      void this.attachLink(address)
    }
  }

  addFiles(files: readonly File[]): void {
    for (const file of files) {
      const { name, type: contentType, size } = file
      const entry = { id: generateHouseId(), title: name, fileName: name, contentType, type: fileToObjectType(name) }
      if (!this.add({ ...entry, status: UPLOADING })) return
      if (size > LARGEST_ATTACHMENT) this.fail(entry.id, MESSAGE_KEYS.fileTooLarge)
      else void this.store(entry.id, ActivityFeedController.uploadFile({ imageData: file, uuid: this.correlationId }))
    }
  }

  /** What was chosen in the drive. Its files are copied; lessons and activities stay where they are. */
  addResources(items: readonly ChosenResource[]): void {
    for (const item of items) {
      const { name, objectId, objectType, description, driveEntry } = item
      const isLink = item.type === 'link' || objectType === 'URL' || driveEntry?.external
      const entry = {
        id: objectId,
        title: name,
        description,
        contentType: objectType,
        type: kindOfObjectType(objectType),
      }
      if (isLink) void this.attachChosenLink(item)
      else if (!objectId || this.attachmentList.some(({ id }) => id === objectId)) continue
      else if (needsNoUpload(objectType)) this.add({ ...entry, status: UPLOAD_COMPLETE })
      else if (this.add({ ...entry, status: UPLOADING }))
        void this.store(objectId, ActivityFeedController.copyResource(item.id ?? objectId, this.correlationId))
    }
  }

  /** A link that was chosen by its title is attached at once. A typed one stays mere text where its page can't be read. */
  async attachLink(address: string, title?: string): Promise<void> {
    if (this.attachmentList.some(({ url }) => (title ? url === address : url?.includes(address)))) return
    const { correlationId } = this
    const chosenId = title && this.addLink({ url: address, title })
    const preview = await ActivityFeedController.getIframe(address).catch((error) => {
      ErrorLog.warn('PostDraft -> attachLink', error)
    })
    const url = preview?.meta.canonical
    // The post may have been sent meanwhile.
    if (!url || correlationId !== this.correlationId) return
    const {
      meta,
      links: [pictures],
    } = preview
    const thumbnailUrl = pictures?.thumbnail[0]?.href ?? pictures?.icon[0]?.href ?? ''
    const found = { url, description: meta.description, thumbnailUrl }
    const isTwin = this.attachmentList.some((one) => one.url === url && one.id !== chosenId)
    if (chosenId && isTwin) this.remove({ id: chosenId })
    else if (chosenId) this.change(chosenId, found)
    else if (!title && !isTwin) this.addLink({ ...found, title: meta.title })
  }

  remove({ id }: Pick<Attachment, 'id'>): void {
    this.attachmentList = this.attachmentList.filter((one) => one.id !== id)
  }

  /** Hands the post to one of the two, once. After a failure it stays as it is. */
  async send(host: {
    onPostClick?: (post: NewPost) => unknown
    onPostEdited?: (post: EditedPost) => unknown
  }): Promise<void> {
    if (!this.canPost || this.isSending) return
    const { edited, text: content, rawContent, recipients, sendable: attachments } = this
    const hasUploads = attachments.some(({ contentType, type }) => !needsNoUpload(contentType || type))
    const correlationId = hasUploads ? this.correlationId : ''
    this.isSending = true
    try {
      if (edited) {
        const { id, modifiedOn: lastUpdatedOn } = edited
        await host.onPostEdited?.({ id, lastUpdatedOn, attachments, content, correlationId })
      } else {
        const post = { attachments: { attachmentList: attachments }, recipients, content, rawContent, correlationId }
        await host.onPostClick?.({ ...post, draftId: this.correlationId })
      }
      this.clear(content, recipients)
    } catch (failure) {
      const errorMsg = explain(failure, lang.feedPost.errorMessage.notSent)
      runInAction(() => Object.assign(this, { errorMsg, isSending: false }))
    }
  }

  private get sendable(): Attachment[] {
    return this.attachmentList.filter((attachment) => !hasFailed(attachment))
  }

  private get hasContent(): boolean {
    return this.rawContent !== '' || this.sendable.length > 0
  }

  private get isFull(): boolean {
    return this.sendable.length >= ATTACHMENT_FILE_DATA.MAX_UPLOAD_COUNT
  }

  private add(entry: Partial<Attachment>): boolean {
    const { isFull } = this
    if (isFull) this.showTooManyAttachmentsModal = true
    else this.attachmentList = [...this.attachmentList, AttachmentSchema(entry)]
    return !isFull
  }

  /** A row of the drive comes without its address. */
  private async attachChosenLink({ id, name, title, url, driveEntry }: ChosenResource): Promise<void> {
    try {
      const address =
        driveEntry?.url || url || (await ResourceListService.fetchItemDetails({ categoryObjectId: id })).data.url
      if (!address) throw new Error('The link has no address')
      await this.attachLink(address, name || title || address)
    } catch (reason) {
      ErrorLog.warn('PostDraft -> attachChosenLink', reason)
      const failedId = this.addLink({})
      if (failedId) this.fail(failedId, reason)
    }
  }

  /** Gives the link's id, unless the post is full. */
  private addLink(link: Partial<Attachment>): string | undefined {
    let id = Date.now()
    while (this.attachmentList.some((one) => one.id === String(id))) id++
    return this.add({ ...link, id: String(id), type: 'URL', status: POSTED }) ? String(id) : undefined
  }

  private async store(entryId: string, upload: Promise<UploadedFile>): Promise<void> {
    try {
      const { id, url } = await upload
      this.change(entryId, { id, relativeUrl: url, thumbnailRelativeUrl: thumbnailPath(id), status: UPLOAD_COMPLETE })
    } catch (reason) {
      this.fail(entryId, reason)
    }
  }

  private fail(id: string, reason: unknown): void {
    const tooLarge = {
      title: lang.feedPost.attachmentErrorModal.fileSizeTooLargeMsg,
      status: UPLOAD_FAILED_FILE_TOO_LARGE,
    }
    const told = typeof reason === 'string' && reasonOf(reason)
    const other = { title: told || lang.drive.uploader.failedToUploadMsg, status: UPLOAD_FAILED }
    this.change(id, reason === MESSAGE_KEYS.fileTooLarge ? tooLarge : other)
  }

  private change(id: string, changes: Partial<Attachment>): void {
    this.attachmentList = this.attachmentList.map((one) => (one.id === id ? { ...one, ...changes } : one))
  }

  /** What was typed or chosen while the post was on its way stays: a letter isn't for the whole class. */
  private clear(sentText: string, sentTo: FeedMember[]): void {
    Object.assign(this, { attachmentList: [], errorMsg: '', isSending: false })
    this.correlationId = generateHouseId()
    if (this.text !== sentText) return
    Object.assign(this, { text: '', rawContent: '', round: this.round + 1 })
    if (this.recipients === sentTo) this.chosenRecipients = undefined
    this.typedAddresses.clear()
  }
}
