/*
 * Draws the cards that stand where posts would be: one for a search, with its number of results,
 * and one for a feed that has no post. Both are drawn from their props and the language texts
 * alone and keep no state. The second card has three forms: an introduction with the address and
 * code for joining, a text for the teacher or student of a class, and a line on students who read
 * no posts.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

export function ActivityFeedEmptySearch({ searchCount = 0 }: { searchCount?: number }) {
  // The text has two placeholders: {0} is dropped and {1} takes the count. "{0}{1} found" with 3
  // becomes "3 found".
  const { searchResultsText, text } = lang.feedPost.ActivityFeedEmptySearchPost
  return (
    <div className="ov-card empty-state ov-feed__empty" role="status">
      <p>{`${searchResultsText.replace('{0}', '').replace('{1}', String(searchCount))} `}</p>
      <span role="img" className="p-icon-search" aria-label={text.imgAlt} />
      <h2>{text.title}</h2>
      <p>{text.suggestion}</p>
    </div>
  )
}

interface ActivityFeedEmptyStatePostProps {
  isTeacher?: boolean
  /** Where students join, and under which code. */
  tenantUrl?: string
  classCode?: string
  isEmptyClasses?: boolean
  /** How many students of its class read no posts. */
  withoutSignIn?: number
}

/** Says what a feed is for while it has no post. */
export function ActivityFeedEmptyStatePost({
  isTeacher,
  tenantUrl = '',
  classCode = '',
  isEmptyClasses,
  withoutSignIn = 0,
}: ActivityFeedEmptyStatePostProps) {
  const { myFeed, teacherClassFeed, studentClassFeed } = lang.feedPost.activityFeedEmptyStatePost
  const { reach } = lang.feedPost
  // Without isTeacher the reader counts as a student. A withoutSignIn above 0 replaces both info
  // paragraphs but not the title, and it isn't looked at when the introduction is shown.
  const ofClass = isTeacher ? teacherClassFeed : studentClassFeed
  return (
    <div className="ov-card empty-state ov-feed__empty">
      <span role="img" className="p-icon-comment" aria-label={classCode ? myFeed.imgAlt : teacherClassFeed.imgAlt} />
      {isTeacher && isEmptyClasses ? (
        <>
          <h2>{myFeed.aboutFeedTitle}</h2>
          <p>{myFeed.aboutFeedInfo}</p>
          <b>{myFeed.shareNewsTitle}</b>
          <p>{myFeed.shareNewsDescription}</p>
          <b>{myFeed.deliverFeedTitle}</b>
          <p>
            {stringFormat(myFeed.deliverFeedDescription, tenantUrl)} <b className="ov-num">{classCode}</b>
          </p>
        </>
      ) : (
        <>
          <h2>{ofClass.title}</h2>
          {withoutSignIn > 0 ? (
            <p>{stringFormat(reach.withoutSignIn, withoutSignIn)}</p>
          ) : (
            <>
              <p>{ofClass.infoAboutAnnouncmentsUpdates}</p>
              <p>{ofClass.infoAboutInputArea}</p>
            </>
          )}
        </>
      )}
    </div>
  )
}
