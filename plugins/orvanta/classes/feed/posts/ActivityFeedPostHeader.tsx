/*
 * Draws the line above a post: who wrote it, to whom and when, with the menu of what the viewer
 * may do. The verb chooses the sentence, and the first recipients are named while the rest wait in
 * a dropdown. The menu is put together from the viewer's role and the post's state, and its
 * entries call the handlers given as props with the post's id. Nothing is changed here.
 */
import './posts.css'
import { fillPlaces } from '#foundation/locale/fillPlaces.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { ButtonDropdown } from '#ui-kit/elements/buttons/ButtonDropdown.tsx'
import { AttachmentDropdownMenu } from '../attachments/AttachmentDropdownMenu.tsx'
import type { MenuOption } from '../attachments/attachmentActions.ts'
import type { FeedPost } from '../model/feedRecords.ts'
import { formatData } from '../model/formatData.ts'
import { ActivityFeedListElement } from './ActivityFeedListElement.tsx'
import { askToDelete } from './askToDelete.ts'
import { MemberAvatar } from './MemberAvatar.tsx'
import { DATE_FORMAT, PostDate } from './PostDate.tsx'

const MAX_RECEIVERS_BEFORE_MORE_LINK_SHOWS = 2

/**
 * The result is not looked at, so a handler has to deal with its own failures.
 */
type Handler = (id: string) => unknown

interface ActivityFeedPostHeaderProps extends Pick<FeedPost, 'id' | 'author' | 'recipients' | 'createdOn' | 'verb'> {
  retracted?: boolean
  isAuthor?: boolean
  isTeacher?: boolean
  shareable?: boolean
  /** Its author has no class any more with those who have it, and so can't change it. */
  isClosed?: boolean
  userPrivate?: boolean
  /** Hides the menu and the mark of who sees a delivery. */
  showMenu?: boolean
  /** Only who has posted, to whom and when. */
  previewMode?: boolean
  onShareActivity?: Handler
  onUnshareActivity?: Handler
  onPostEdit?: Handler
  onDeletePost?: Handler
}

/**
 * A verb other than "deliver" and "assign", or none, gets the sentence for a plain post. Of five
 * recipients two are named and three are in the dropdown. listNames is told whether some are left
 * over, as "and" before the last name would make the list look complete.
 */
export function ActivityFeedPostHeader(props: ActivityFeedPostHeaderProps) {
  const { author, recipients, createdOn, verb = '', previewMode } = props
  const { deliveredTo, assignTo, postedTo, showMoreReceivers } = lang.feedPost.activityFeedPostHeader
  const named = recipients.slice(0, MAX_RECEIVERS_BEFORE_MORE_LINK_SHOWS)
  const others = recipients.slice(MAX_RECEIVERS_BEFORE_MORE_LINK_SHOWS)
  return (
    <div className="ov-post-header ov-row">
      <MemberAvatar member={author} size={40} />
      <div className="ov-grow">
        <div className="ov-post-header__line">
          {fillPlaces(
            { deliver: deliveredTo, assign: assignTo }[verb] ?? postedTo,
            <b>{formatData(author).displayName}</b>,
            <b>
              {listNames(
                named.map((recipient) => formatData(recipient).displayName),
                others.length > 0,
              )}
            </b>,
          )}
          {others.length > 0 && (
            <ButtonDropdown
              buttonType={3}
              wrapperCls="ov-post-header__more"
              title={showMoreReceivers}
              menuItems={others.map((item) => (
                <ActivityFeedListElement key={item.id} item={item} wrapperCls="mod-row" />
              ))}
            />
          )}
        </div>
        <PostDate time={createdOn} />
      </div>
      {!previewMode && <HeaderButtons {...props} />}
    </div>
  )
}

// Hung on the component, so that whoever has it can read these without another import.
ActivityFeedPostHeader.DATE_FORMAT = DATE_FORMAT
ActivityFeedPostHeader.MAX_RECEIVERS_BEFORE_MORE_LINK_SHOWS = MAX_RECEIVERS_BEFORE_MORE_LINK_SHOWS

/**
 * The mark of a withdrawn post depends on its author being a student, not on who looks. The icon
 * of who sees a delivery is for teachers alone.
 */
function HeaderButtons(props: ActivityFeedPostHeaderProps) {
  const { author, verb, retracted, isTeacher, userPrivate, showMenu } = props
  const { studentDeleted, menuOptions, sharedWithClass } = lang.feedPost.activityFeedPostHeader
  // Serves as both the label and the tooltip, since the icon has no words.
  const audience = userPrivate ? menuOptions.myFeedOnly : sharedWithClass
  return (
    <div className="ov-post-header__buttons">
      {retracted && author.type === 'STUDENT' && <small className="ov-comment__mark">{studentDeleted}</small>}
      {!showMenu && isTeacher && verb === 'deliver' && (
        <span
          role="img"
          className={userPrivate ? 'p-icon-person' : 'p-icon-user-group'}
          aria-label={audience}
          title={audience}
        />
      )}
      {!showMenu && <AttachmentDropdownMenu label={lang.core.carousel.moreOptions} options={listOptions(props)} />}
    </div>
  )
}

/**
 * Editing is for the author of a plain post that isn't closed, sharing for a teacher if the post
 * is shareable, deleting for either of them. A teacher's own assignment that can't be shared so
 * has "delete" alone. The handlers arrive in the rest object.
 */
function listOptions({
  id,
  verb,
  isAuthor,
  isTeacher,
  shareable,
  isClosed,
  userPrivate,
  ...on
}: ActivityFeedPostHeaderProps): MenuOption[] {
  const { menuOptions: texts, deleteDelivery } = lang.feedPost.activityFeedPostHeader
  const option = (text: string, icon: string, handler?: Handler) => ({
    text,
    icon: `p-icon-${icon}`,
    // An entry whose handler wasn't given is still listed, but does nothing.
    action: () => handler?.(id),
  })
  // Only the change away from the present state is offered: a private post can be shared with the
  // class, a shared one taken back.
  const sharing = userPrivate
    ? option(texts.shareWithClass, 'user-group', on.onShareActivity)
    : option(texts.myFeedOnly, 'person', on.onUnshareActivity)
  // Nothing is deleted before the question is answered with yes. Anything but a plain post, a
  // missing verb included, is asked about with the text for deliveries; undefined leaves the
  // question's own wording.
  const remove = async () =>
    (await askToDelete(undefined, verb === 'post' ? undefined : deleteDelivery)) && on.onDeletePost?.(id)
  return [
    ...(isAuthor && verb === 'post' && !isClosed ? [option(texts.edit, 'pencil', on.onPostEdit)] : []),
    ...(isTeacher && shareable ? [sharing] : []),
    ...(isAuthor || isTeacher ? [option(texts.delete, 'trash-o', remove)] : []),
  ]
}
