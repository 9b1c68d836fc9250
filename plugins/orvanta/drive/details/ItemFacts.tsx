/*
 * Lays out what is known of one item: its description, a list of labelled facts, its tags and its
 * states. displayFields() works out most of the values; the component pairs them with labels and
 * icons and drops whatever is empty, so a sparse item gets a shorter list and no blank rows. Only
 * the source address and, given a handler, the folder can be clicked.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { ListedItem } from '../list/prepareItem.ts'
import { isOfKind } from '../services/componentTypes.ts'
import { openLink } from './actionHandlers.tsx'
import { displayFields } from './displayFields.ts'

interface ItemFactsProps {
  item: ListedItem
  hasStandards: boolean
  /** Without it the item's folder is only named. */
  onLocationClick?: () => void
}

/** What is known of one item. */
export function ItemFacts({ item, hasStandards, onLocationClick }: ItemFactsProps) {
  const { details } = lang.drive
  const { form } = details
  const shown = displayFields(item, hasStandards)
  // The previews of these open on their description.
  const isDescribed =
    isOfKind(item.objectType, 'ASSESSMENT', 'ACTIVITYBANK', 'ASSIGNMENT') ||
    (item.subscriptionInfo?.status === 'ACTIVE' && item.subscriptionInfo.instructions)
  // Falsy when the item has no folder name or no handler was given. The row for it then falls back
  // to item.location, which is plain text or, if that is empty too, no row.
  const location = item.location && onLocationClick && (
    <button type="button" className="ov-item-details__link" onClick={onLocationClick}>
      {item.location}
    </button>
  )
  const source = shown.sourceDomain && (
    <a
      href={shown.sourceDomain}
      target="_blank"
      rel="noopener noreferrer"
      dir="ltr"
      onClick={(event) => {
        // Without requiresAuthentication the browser simply follows the href. Otherwise the
        // navigation has to be cancelled here, or the address would open beside whatever
        // openLink() does with the item.
        if (!item.subscriptionInfo?.requiresAuthentication) return
        event.preventDefault()
        void openLink(item)
      }}
    >
      {shown.sourceDomain}
    </a>
  )
  // The order here is the order on the page, and a pair with a falsy value gets no row. Standards
  // with the codes 'A.1', undefined and 'B.2' read "A.1, B.2"; if no code is left, the join gives
  // an empty text and the row goes too. Labels double as React keys, so no two may be equal.
  const facts: [string, ReactNode][] = [
    [form.urlLbl, source],
    [details.authorLbl, shown.userFullName],
    [form.subjectLbl, shown.subjectString],
    [details.gradeLbl, shown.gradeLevelString],
    [form.languageLbl, shown.languageString],
    [form.regionLbl, shown.regionString],
    [
      form.standardsLbl,
      shown.learningStandards
        .map(({ code }) => code)
        .filter(Boolean)
        .join(', '),
    ],
    [details.datesLbl, shown.startEndDate],
    [details.durationLbl, shown.durationString],
    [details.locationLbl, location || item.location],
    [details.changedLbl, item.lastUpdatedOn && DateFormatter.format(item.lastUpdatedOn, 'MONTH_DATE_YEAR')],
    [
      form.notesLbl,
      shown.notes && <SanitizedHtml key="notes" isBlock wrapperCls="ov-item-details__text" text={shown.notes} />,
    ],
  ]
  // Pairs of icon class and text. A pair without text is filtered out: for an unprotected item the
  // second one holds false instead of its label. The icon class is the React key as well, so each
  // pair needs its own.
  const states = [
    ['p-icon-user-group', shown.shareMode],
    ['p-icon-lock', shown.isProtected && shown._protectedStateLabel],
    ['p-icon-shopping-cart', shown.publishStatusMsg],
  ].filter(([, text]) => text)
  return (
    <>
      {shown.description && !isDescribed && (
        <SanitizedHtml isBlock wrapperCls="ov-item-details__text" text={shown.description} />
      )}
      <dl className="ov-item-details__facts">
        {facts.flatMap(([name, value]) =>
          value ? [<dt key={name}>{name}</dt>, <dd key={`${name} value`}>{value}</dd>] : [],
        )}
      </dl>
      {shown.tags.length > 0 && (
        <ul className="ov-item-details__tags" aria-label={form.tagsLbl}>
          {[...new Set(shown.tags)].map((tag) => (
            <li key={tag} className="ov-chip">
              {tag}
            </li>
          ))}
        </ul>
      )}
      {states.length > 0 && (
        <ul className="ov-item-details__states">
          {states.map(([icon, text]) => (
            <li key={String(icon)}>
              <span className={String(icon)} aria-hidden />
              {text}
            </li>
          ))}
        </ul>
      )}
    </>
  )
}
