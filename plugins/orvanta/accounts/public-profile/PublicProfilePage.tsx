/*
 * Shows one public profile, chosen by the address or else the signed-in user's own. The page works
 * out the id, loads the profile under that id, and then shows one of four things: not found, a
 * failure with a retry, the layout or a spinner. The layout puts the cover first, then the content
 * for a publisher or a teacher, then the published items.
 */
import './public-profile.css'
import clsx from 'clsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { useRoute } from '#foundation/routing/useRoute.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ProfilePageCover, type ProfilePageProps } from './ProfilePageCover.tsx'
import { ProfilePublishedItems } from './ProfilePublishedItems.tsx'
import { PublicProfileService } from './PublicProfileService.ts'
import { PublisherProfileContent, TeacherProfileContent } from './profileContent.tsx'

/**
 * editable is left out of the result because the answer doesn't hold it; the page adds it by
 * comparing ids.
 */
async function loadProfile(id: string): Promise<Omit<ProfilePageProps, 'editable'>> {
  const { profileType, profile } = await PublicProfileService.getPublicProfile(id)
  // Text that is not valid JSON throws here, which rejects the promise just as a failed request
  // does.
  return { profileType, profile: JSON.parse(profile) }
}

/** The public page of the teacher or publisher whom the address names, else the user's own. */
export default function PublicProfilePage() {
  // Another profile may be opened in the same tab.
  useRoute()
  const ownId = UserStore.user?.globalId
  // The address goes first. With nobody signed in and no id in the address this is the empty text,
  // which never equals the undefined ownId, so editable stays false.
  const profileId = String(HashState.get('profile', true) ?? ownId ?? '')
  const { value, hasFailed, failure, reload } = useLoaded(profileId, () => loadProfile(profileId))
  const texts = lang.publicProfile
  // Has to come before the general failure: a missing profile is a failure too, and would
  // otherwise offer a retry.
  if (errorKeysOf(failure).includes('error.profile.not.found'))
    return <EmptyState wrapperCls="p-icon-person" title={texts.notFound} description={texts.notFoundDescription} />
  if (hasFailed) return <ListFailure title={texts.loadFailed} onRetry={reload} />
  return value ? (
    <ProfilePageLayout {...value} editable={profileId === ownId} />
  ) : (
    <LoadingSpinner wrapperCls="ov-profile-page__spinner" />
  )
}

function ProfilePageLayout(props: ProfilePageProps) {
  const { profile, profileType } = props
  const isPublisher = profileType === 'PUBLISHER'
  return (
    <div className={clsx('ov-profile-page user-profile-page', isPublisher && 'ov-profile-page--publisher')}>
      <ProfilePageCover {...props} />
      {isPublisher ? <PublisherProfileContent profile={profile} /> : <TeacherProfileContent profile={profile} />}
      <ProfilePublishedItems profile={profile} />
    </div>
  )
}
