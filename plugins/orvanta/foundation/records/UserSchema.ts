import { build, type RecordOf } from './Schema.ts'

/** The signed-in user. One without an `id` counts as signed out. */
export const UserSchema = build({
  lastName: String,
  userHash: String,
  userIsPublisher: Boolean,
  displayName: String,
  globalId: String,
  userName: String,
  userId: String,
  userLoginId: String,
  firstName: String,
  isSocialLogin: Boolean,
  permissions: [String],
  middleName: String,
  id: String,
  userType: String,
  /** For the collaboration server; the text before its last ":" is the collaboration session's id. */
  collaborationToken: String,
})

export type User = RecordOf<typeof UserSchema>
