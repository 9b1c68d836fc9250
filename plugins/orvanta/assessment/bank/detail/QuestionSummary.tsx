/*
 * Shows a short read-only summary of a question in an accordion that starts closed: its type,
 * passage, way of scoring and points. QuestionSummary gathers these as pairs of term and value and
 * hands them to Facts, which lays them out as a description list. A question without a passage
 * title shows the text for none selected, so that line stays.
 */
import { Fragment, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { Accordion, AccordionContent, AccordionHeader, AccordionInner } from '#ui-kit/elements/accordions/Accordion.tsx'
import type { Question } from '../../model/Question.ts'
import { nameOfCode } from '../../views/nameOfCode.ts'
import { passageTexts, sharedTexts, typeName } from '../texts.ts'

export function QuestionSummary({ item }: { item: Question }) {
  const [isOpen, setOpen] = useState(false)
  const texts = sharedTexts()
  return (
    <Accordion wrapperCls="ov-card panel-summary" idx="panelSummary" onItemToggled={() => setOpen(!isOpen)}>
      <AccordionInner toggled={isOpen}>
        <AccordionHeader>{lang.assessment.builder.forms.questionProperties.questionSummaryHeaderTxt}</AccordionHeader>
        <AccordionContent>
          <Facts
            facts={[
              [texts.questionTypeLbl, typeName(item.activityType?.id)],
              [passageTexts().headerTxt, item.passage?.title || passageTexts().noneSelected],
              [texts.scoringTypeLbl, item.scoringOptionCode && nameOfCode(item.scoringOptionCode)],
              [texts.scoreLbl, maxPoints(item)],
            ]}
          />
        </AccordionContent>
      </AccordionInner>
    </Accordion>
  )
}

/** Terms with their values. One without a value is left out. */
export function Facts({ facts }: { facts: [term: string, value: string | number | undefined][] }) {
  // The filter tests for truthiness, so an empty string and the number 0 go the way of undefined:
  // a question for which maxPoints gives 0 shows no score line. Terms serve as React keys and must
  // differ within one list.
  return (
    <dl className="ov-bank-facts">
      {facts
        .filter(([, value]) => value)
        .map(([term, value]) => (
          <Fragment key={term}>
            <dt>{term}</dt>
            <dd>{value}</dd>
          </Fragment>
        ))}
    </dl>
  )
}
