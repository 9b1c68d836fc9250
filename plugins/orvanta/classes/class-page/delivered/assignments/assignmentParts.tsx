/*
 * Pieces shared by the views of assignments: a titled section of rich text, a list of resources,
 * and the wording of scores and group members. They read their texts from lang when called, so
 * these have to be in place before anything is drawn.
 */
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { AssignmentResource, ResponseRow } from '#tenant-server/contract/assignments.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { DetailSection } from '../../shell/blocks.tsx'

/** Instructions, notes or a description; nothing for one of blanks. */
export function AssignmentText({ title, text }: { title: string; text?: string }) {
  // Leaves before the section is built, so that no title stands above an empty body.
  if (!hasContent(text)) return null
  return (
    <DetailSection title={title}>
      <SanitizedHtml isBlock wrapperCls="mod-page" text={text} />
    </DetailSection>
  )
}

/**
 * Missing resources count as an empty list. Unlike the text section, this one keeps its title then
 * and shows a note. A kind without an icon of its own gets the file icon.
 */
export function AssignmentResourceList({ resources = [] }: { resources?: AssignmentResource[] }) {
  const texts = lang.class.assignments
  return (
    <DetailSection title={texts.resources}>
      {resources.length === 0 && <p className="ov-class-note">{texts.noResources}</p>}
      {resources.map(({ objectId, name, objectType: kind }) => (
        <p key={objectId} className="ov-class-line">
          <span className={`ov-class-kind ${iconOf(kind) || 'p-icon-file-text'} ${colorOf(kind)}`} aria-hidden />
          <bdi className="ov-cut">{name}</bdi>
        </p>
      ))}
    </DetailSection>
  )
}

/** Nothing while no score is given. */
export function formatScore(score: number | null | undefined, most: number | undefined): string {
  // Compared with null and undefined instead of tested for truth, because 0 is a score that has to
  // be shown.
  if (score === null || score === undefined) return ''
  // A highest score that is missing or 0 leaves the number alone: 12 with 15 reads "12 of 15", 12
  // without it just "12".
  return most ? stringFormat(lang.class.assignments.scoreOf, score, most) : formatNumber(score)
}

/** The students of a group. Whoever has another score than the group stands there with it. */
export function describeMembers({ members = [], totalScore }: ResponseRow, most: number | undefined): string {
  const describe = ({ name, totalScore: own }: ResponseRow) =>
    own === totalScore ? name : labelledText(name, formatScore(own, most))
  // No members give an empty string.
  return members.map(describe).join(', ')
}
