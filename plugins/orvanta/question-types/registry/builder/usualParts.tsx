import type { ReadOnlyProps } from '../parts.ts'
import { QuestionText } from '../QuestionText.tsx'
import { createABQuestionHeader } from './createABQuestionHeader.tsx'

// Every type exports these, and in the place of one that doesn't fit, its own.

export { QuestionArea as BuilderText } from './fields.tsx'
export { GenericQuestionFooter as BuilderFooter } from './GenericQuestionFooter.tsx'

export const BuilderHeader = createABQuestionHeader()

export const ReadOnlyText = ({ questionData }: ReadOnlyProps) => <QuestionText question={questionData} />
