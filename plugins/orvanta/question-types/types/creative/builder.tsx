/*
 * Shows the card that a creative question starts from, with one view for both the builder and the
 * read-only body, and adds a header switch that ties the question to the current card. The switch
 * writes cardData as JSON into the question's first option; CardView reads it from there and lets
 * baseCard choose what to draw.
 */
import { useMemo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LearnerCardView } from '#lesson/stage/card/LearnerCardView.tsx'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { Switch } from '../../registry/builder/headerItems.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { newOption, optionsOf, withOptions } from '../../rules/options.ts'
import { baseCard } from './baseCard.ts'

export * from '../../registry/builder/usualParts.tsx'

export const BuilderHeader = createABQuestionHeader(CreativeHeader)

export { CardView as BuilderBody, CardView as ReadOnlyBody }

/** The picture shows on the card. */
export const ReadOnlyText = ({ questionData: { instructions } }: ReadOnlyProps) => (
  <QuestionText question={{ instructions }} />
)

function CardView(props: ReadOnlyProps) {
  const { questionData, isLBA, cardData } = props
  // Taken out of the question so that the memo can compare them by value; questionData as a
  // dependency would count as changed whenever an edit makes a new object.
  const [picture, cardJson] = [questionData.metadata?.resourceUrl, optionsOf(questionData)[0]?.cardJson]
  // Typing the question's text doesn't draw the card again.
  const view = useMemo(() => {
    // Carries just what baseCard needs from the two values. It has no card of its own, so the
    // first choice in baseCard doesn't apply here.
    const source = { id: '', metadata: { resourceUrl: picture }, activityOptions: [{ id: '', cardJson }] }
    const card = baseCard({ questionData: source, isLBA, cardData })
    return <LearnerCardView readOnly wrapperCls="creative" questionData={{ card }} />
  }, [picture, cardJson, isLBA, cardData])
  return <div className="ov-assessment-creative__stage">{view}</div>
}

function CreativeHeader({ questionData, isLBA, cardData, onChange }: BuilderProps) {
  if (!isLBA) return null
  // The stored JSON is the switch's state. Turning it on replaces the options with a single new
  // one, and turning it off empties them. With no cardData there is nothing to store, so it can
  // then be turned off but not on.
  const usesCard = Boolean(optionsOf(questionData)[0]?.cardJson)
  return (
    <Switch
      label={lang.assessmentQuestionCreative.useCurrentCardLbl}
      checked={usesCard}
      disabled={questionData.isProtected || !(usesCard || cardData)}
      onChange={(isOn) =>
        onChange(withOptions(questionData, isOn ? [newOption({ cardJson: JSON.stringify(cardData) })] : []))
      }
    />
  )
}
