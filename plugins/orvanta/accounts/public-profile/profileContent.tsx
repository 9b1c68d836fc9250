/*
 * Renders the body of a public profile, in one form for publishers and another for teachers. Both
 * start with a card of primary information that ends in the extended details, where the profile
 * carries them. Further cards and sections appear only for fields that are filled, so that no
 * heading stands above nothing. ProfileCard and ProfileSubSection give both forms the same frame.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserNameFormatter } from '#marketplace/home/UserNameFormatter.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { ExtendedUserProfile, PublicProfile } from './PublicProfileService.ts'

interface ContentProps {
  profile: PublicProfile
}

export function PublisherProfileContent({ profile }: ContentProps) {
  const { companyName, websiteUrl, locationText, slogan, description, otherInfo } = profile
  const { publisherProfile: texts, profileTypes } = lang.publicProfile
  // Gives back the empty or undefined text itself when there is none, and React draws neither. The
  // text goes through SanitizedHtml because it is shown as HTML, unlike the slogan or location,
  // which React prints as plain text.
  const richCard = (heading: string, wrapperCls: string, text?: string) =>
    text && (
      <ProfileCard>
        <ProfileSubSection
          subHeading={heading}
          subBody={<SanitizedHtml isBlock wrapperCls={wrapperCls} text={text} />}
        />
      </ProfileCard>
    )
  // The company name falls back to a set text even when it is empty, so the page keeps its h1. The
  // block with location and slogan is drawn if either is there, and each of the two is then
  // checked again on its own.
  return (
    <div className="publisher-profile-content profile-content">
      <ProfileCard wrapperCls="profile-first-column">
        <div className="user-profile-primary-info">
          <h1 className="profile-username">{companyName || texts.noPublisherNameTxt}</h1>
          <p className="profile-type">{profileTypes.PUBLISHER}</p>
          {websiteUrl && (
            <a className="profile-url" href={websiteUrl} target="_blank" rel="noopener noreferrer nofollow">
              {websiteUrl}
            </a>
          )}
        </div>
        {(locationText || slogan) && (
          <div className="user-profile-primary-info">
            {locationText && (
              <p className="profile-location ov-row mod-tight">
                <span className="p-icon-map-marker" aria-hidden="true" /> {locationText}
              </p>
            )}
            {slogan && <p className="profile-slogan">{slogan}</p>}
          </div>
        )}
        <ExtendedProfileInfo extendedUserProfile={profile.extendedUserProfile} />
      </ProfileCard>
      <div className="ov-stack">
        {richCard(texts.descriptionLbl, 'publisher-description', description)}
        {richCard(texts.additionalInformationLbl, 'publisher-other-info', otherInfo)}
      </div>
    </div>
  )
}

export function TeacherProfileContent({ profile }: ContentProps) {
  // The empty lists stand in for fields left out of the profile, so that length and map below work
  // without further checks.
  const { professionalTitle, subjects = [], educationLevels = [], bio } = profile
  const { teacherProfile: texts, profileTypes } = lang.publicProfile
  // The wider type allows a lookup by any id. One without a text here gives undefined, and the
  // line under the name then shows the general teacher label.
  const titles: Record<string, string | undefined> = lang.user.editAccount.choices.staffTitles
  // Returns false for an empty list, which drops the heading with it. Each name is also the React
  // key of its chip, so the names within one list have to differ. builtInName gets the empty text
  // for a missing name.
  const chips = (heading: string, names: (string | undefined)[]) =>
    names.length > 0 && (
      <ProfileSubSection
        subHeading={heading}
        subBody={
          <ul className="ov-buttons">
            {names.map((name) => (
              <li key={name} className="ov-chip">
                {builtInName(name ?? '')}
              </li>
            ))}
          </ul>
        }
      />
    )
  // The second card needs at least one of its three parts. With no bio, two subjects and no levels
  // it holds just the subjects; with none of them the whole card is left out and not drawn empty.
  return (
    <div className="teacher-profile-content profile-content">
      <ProfileCard wrapperCls="profile-first-column">
        <div className="user-profile-primary-info">
          <h1 className="profile-username">
            {UserNameFormatter.getAppropriateUserName(UserNameFormatter.locationTypes.PRIVATE, profile)}
          </h1>
          <p className="profile-type">{titles[professionalTitle?.id ?? ''] ?? profileTypes.TEACHER}</p>
        </div>
        <ExtendedProfileInfo extendedUserProfile={profile.extendedUserProfile} />
      </ProfileCard>
      {(bio || subjects.length > 0 || educationLevels.length > 0) && (
        <ProfileCard>
          {bio && (
            <ProfileSubSection
              subHeading={texts.bioLbl}
              subBody={
                <p className="profile-bio" dir="auto">
                  {bio}
                </p>
              }
            />
          )}
          {chips(
            texts.subjectsLbl,
            subjects.map(({ title }) => title),
          )}
          {chips(
            texts.gradesLbl,
            educationLevels.map(({ name }) => name),
          )}
        </ProfileCard>
      )}
    </div>
  )
}

function ExtendedProfileInfo({ extendedUserProfile }: { extendedUserProfile?: ExtendedUserProfile }) {
  // Most viewers get no such details, as the type's own comment says, and then even the private
  // note must not appear.
  if (!extendedUserProfile) return null
  // Missing lists count as empty, so each part can be absent on its own. A user name is keyed
  // together with its tenant: ann in North and ann in South give the keys North ann and South ann,
  // where the name alone would clash.
  const { email, usernames = [], tenantIDs = [] } = extendedUserProfile
  const texts = lang.publicProfile.sectionText
  return (
    <div className="profile-extended ov-stack">
      <p className="help-block">
        <span className="p-icon-eye-slash" aria-hidden="true" />
        {texts.privateNote}
      </p>
      {email && (
        <ProfileSubSection
          wrapperCls="email-section"
          subHeading={texts.emailAddress}
          subBody={<p className="sub-text">{email}</p>}
        />
      )}
      {usernames.map(({ tenantName, username }) => (
        <ProfileSubSection
          key={`${tenantName} ${username}`}
          wrapperCls="usernames-section"
          subHeading={texts.tenant}
          subBody={
            <>
              <p>{tenantName || texts.tenantNotFound}</p>
              <p>{labelled(texts.username, username || texts.usernameNotFound)}</p>
            </>
          }
        />
      ))}
      {tenantIDs.length > 0 && (
        <ProfileSubSection
          wrapperCls="tenant-ids-section"
          subHeading={texts.tenantIds}
          subBody={tenantIDs.map((id) => (
            <p key={id} className="tenant-id ov-small">
              {id}
            </p>
          ))}
        />
      )}
    </div>
  )
}

/**
 * The shared frame of a card; wrapperCls is added to the standard classes and doesn't replace
 * them.
 */
function ProfileCard({ wrapperCls, children }: { wrapperCls?: string; children: ReactNode }) {
  return <section className={clsx('ov-card profile-card ov-stack', wrapperCls)}>{children}</section>
}

/**
 * Sets an h2 above its body, one level below the h1 with the profile's name. It draws the heading
 * whatever the body is, so the callers check for content first.
 */
function ProfileSubSection({
  subHeading,
  subBody,
  wrapperCls,
}: {
  subHeading: string
  subBody: ReactNode
  wrapperCls?: string
}) {
  return (
    <div className={clsx('profile-sub-section', wrapperCls)}>
      <h2>{subHeading}</h2>
      {subBody}
    </div>
  )
}
