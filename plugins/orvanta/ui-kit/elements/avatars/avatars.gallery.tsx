/*
 * Samples of the four avatar components for the component gallery, with one render function per
 * component name. Each function lays out the variants that take different paths through its
 * component, such as a picture, an icon, plain text or missing names. Wherever a sample needs a
 * person's own picture, `getAvatar()` without an id supplies one.
 */
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { Gallery } from '../../gallery/gallery.ts'
import { Avatar } from './Avatar.tsx'
import { AVATAR_COLORS } from './avatarColors.ts'
import { ClassAvatar } from './ClassAvatar.tsx'
import { getAvatar } from './getAvatar.ts'
import { InitialsAvatar } from './InitialsAvatar.tsx'
import { UserAvatar } from './UserAvatar.tsx'

/** Single letters whose colours are the palette's, in its order. */
const KEYS = AVATAR_COLORS.map((_, index) => String.fromCharCode(102 + index))

const gallery: Gallery = {
  // `KEYS` follows the length of `AVATAR_COLORS`, so another colour gets its sample without a
  // change here; the first letter is "f" (102 + 0), the second "g".
  Avatar: () => (
    <>
      <Avatar dimensionBase={56} avatarImg={getAvatar()} />
      <Avatar dimensionBase={56} iconCls="p-icon-user-group" />
      <Avatar dimensionBase={56} text="+3" />
      {KEYS.map((id) => (
        <Avatar key={id} dimensionBase={56} id={id} randomizeBGColor text="AO" />
      ))}
    </>
  ),
  UserAvatar: () => (
    <>
      <UserAvatar dimensionBase={56} id="a" firstName="Amara" lastName="Okafor" />
      <UserAvatar dimensionBase={56} id="b" firstName="Γιώργος" lastName="Παππάς" />
      <UserAvatar dimensionBase={56} id="c" firstName="Ioana" />
      <UserAvatar dimensionBase={56} id="d" firstName="Ioana" lastName="Marin" avatarImg={getAvatar()} />
    </>
  ),
  // The pictures carry no name, so a `title` on the span around each one tells which subject it
  // belongs to. The last sample has no subject id.
  ClassAvatar: () => (
    <>
      {Object.values(SUBJECTS).map(({ ID, NAME }) => (
        <span key={ID} title={NAME}>
          <ClassAvatar dimensionBase={56} subjectId={ID} />
        </span>
      ))}
      <ClassAvatar dimensionBase={56} />
    </>
  ),
  InitialsAvatar: () => (
    <>
      <InitialsAvatar user={{ id: 'a', firstName: 'amara', lastName: 'okafor' }} size="large" />
      <InitialsAvatar user={{ id: 'b', lastName: 'Smith' }} />
      <InitialsAvatar user={{ id: 'c' }} size="small" />
      <InitialsAvatar user={{ id: 'd', avatarPath: getAvatar() }} />
    </>
  ),
}

export default gallery
