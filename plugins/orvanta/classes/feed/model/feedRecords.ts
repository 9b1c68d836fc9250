import { build, type RecordOf } from '#foundation/records/Schema.ts'
import { BaseSchema, ListSchema } from '#foundation/records/SharedSchemas.ts'

/** A person has names; a class or a group has a `displayName`. */
export const FeedMemberSchema = build({
  id: String,
  globalId: String,
  type: String,
  firstName: String,
  displayName: String,
  lastName: String,
  namesakeLogin: String,
  /** Of one who can be written to: how many students behind it read no post, as they can't sign in. */
  withoutSignIn: Number,
  avatarPath: String,
})

const FeedPermissionsSchema = build({
  userPrivate: Boolean,
  parentCommentingEnabled: Boolean,
  commentingEnabled: Boolean,
  sharingEnabled: Boolean,
})

export const AttachmentSchema = build({
  id: String,
  description: String,
  title: String,
  type: String,
  url: String,
  relativeUrl: String,
  thumbnailUrl: String,
  thumbnailRelativeUrl: String,
  fileName: String,
  contentType: String,
  status: String,
  deleted: Boolean,
  /** Its readers can't copy it. */
  isProtected: Boolean,
  /** Of an assignment. */
  dueAt: Number,
  instructions: String,
  /** The session in which a poll was asked. */
  trackerId: String,
  /** What kind of poll it was, and how many options it had. */
  pollTypeId: String,
  optionCount: Number,
})

export const FeedAttachmentSchema = build({ correlationId: String, attachmentList: [AttachmentSchema] })

export const CommentSchema = build({
  activityId: String,
  author: FeedMemberSchema,
  id: String,
  text: String,
  createdOn: Number,
  modifiedOn: Number,
  retracted: Boolean,
})

export const FeedPostCommentSchema = build({ comments: [CommentSchema], cursor: String })

export const FeedPostSchema = build({
  id: String,
  text: String,
  createdOn: Number,
  modifiedOn: Number,
  /** Of all comments, also those that haven't been fetched. */
  commentCount: Number,
  retracted: Boolean,
  permissions: FeedPermissionsSchema,
  verb: String,
  author: FeedMemberSchema,
  recipients: [FeedMemberSchema],
  attachments: FeedAttachmentSchema,
  comments: FeedPostCommentSchema,
})

export const FeedSchema = build({ activities: [FeedPostSchema] })

export const ActivityFeedSchema = build(BaseSchema.extend(FeedSchema, { cursor: String }))

export const FeedMemberListSchema = build(ListSchema.extend({ data: [FeedMemberSchema] }))

export type FeedMember = RecordOf<typeof FeedMemberSchema>
export type Attachment = RecordOf<typeof AttachmentSchema>
export type FeedComment = RecordOf<typeof CommentSchema>
export type CommentPage = RecordOf<typeof FeedPostCommentSchema>
export type FeedPost = RecordOf<typeof FeedPostSchema>
export type FeedPage = RecordOf<typeof ActivityFeedSchema>
