/*
 * Draws the top of a public profile: a banner with the logo or avatar, and buttons for editing
 * where the viewer is the owner. The cover picks the picture by profile type and hands the banner
 * colour on to the user info, which chooses a text colour readable on it. Both edit buttons share
 * one function, which decides between going back and navigating.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ProfileBanner } from '#ui-kit/layout/ProfileBanner.tsx'
import { PublisherLogo } from '../profile/PublisherLogo.tsx'
import { ContrastColor } from './ContrastColor.ts'
import type { ProfileType, PublicProfile } from './PublicProfileService.ts'

export interface ProfilePageProps {
  profile: PublicProfile
  profileType: ProfileType
  /** Its owner looks at it. */
  editable: boolean
}

/** The banner with a teacher's picture or a publisher's logo. */
export function ProfilePageCover({ profile, profileType, editable }: ProfilePageProps) {
  // A publisher without a logo falls back to avatarPath, but only when logoPath is null or
  // undefined, not when it is empty.
  const { bannerColor, bannerPath, logoPath, avatarPath } = profile
  const isPublisher = profileType === 'PUBLISHER'
  return (
    <div className="page-cover with-avatar">
      <ProfileBanner wrapperCls="user-id" isPublisher={isPublisher} bgColor={bannerColor} bgImageUrl={bannerPath}>
        <div className="user-id--avatar-container">
          {isPublisher ? (
            <PublisherLogo picture={logoPath ?? avatarPath} />
          ) : (
            <InitialsAvatar user={profile} size="large" />
          )}
          {isPublisher && editable && (
            <Button
              icon="p-icon-edit"
              mod="round"
              wrapperCls="mobile-avatar-button"
              tooltip={lang.publicProfile.buttons.editLogoBtn}
              action={edit}
            />
          )}
        </div>
        <ProfileUserInfo editable={editable} bgColor={bannerColor?.slice(1)} />
      </ProfileBanner>
    </div>
  )
}

/**
 * bgColor comes without its first character, as getContrastBW expects bare digits. For #ffcc00 it
 * gets ffcc00, weighs 255, 204 and 0 to about 196, which is at least 128, and answers black.
 * Without a colour no style is set and the stylesheet decides.
 */
function ProfileUserInfo({ editable, bgColor }: { editable: boolean; bgColor?: string }) {
  return (
    <div
      className="user-id--user-info-container"
      style={bgColor ? { color: ContrastColor.getContrastBW(bgColor) } : undefined}
    >
      {editable && (
        <Button buttonType={1} icon="p-icon-edit" text={lang.publicProfile.buttons.editProfileBtn} action={edit} />
      )}
    </div>
  )
}

/** Who has come from the editor returns to the section that they left. */
function edit(): void {
  // Navigating here would add a second editor entry to the history, so an editor just behind this
  // page is reached by leaving.
  if (AppRouter.getHistoryEntry(-1)?.startsWith(ROUTES.EDIT_PROFILE)) AppRouter.leave()
  else AppRouter.navigate(ROUTES.EDIT_PROFILE)
}
