/*
 * Checks that each formula in TYPED_FORMULAS, apart from those with "in" between spaces, counts as
 * the same as its LaTeX form.
 */
import { expect, test } from 'vitest'
import { TYPED_FORMULAS } from '#ui-kit/rich-text/math/TYPED_FORMULAS.ts'
import { toHtml } from '../plainText.ts'
import { isSameFormula, signsOf } from '../typedAnswers.ts'

/** On a line it is a word, as in "made in Rome". */
const isWord = (typed: string) => / in /.test(typed)

test.each(Object.entries(TYPED_FORMULAS).filter(([typed]) => !isWord(typed)))(
  '%s counts the same on a line and in a formula field',
  (typed, latex) => {
    const [line, formula] = [toHtml(typed), `<span class="mathquill-embedded-latex">${toHtml(latex)}</span>`]
    const counts = (answer: string, optionText: string) => isSameFormula(answer, { id: '', optionText }, signsOf())
    // Each writing takes both places, once as the answer and once as the accepted option.
    expect([counts(line, formula), counts(formula, line)]).toEqual([true, true])
  },
)
