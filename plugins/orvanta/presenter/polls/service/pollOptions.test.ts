/*
 * Checks that createOptions writes the expected texts, and that textOf and countOptions prefer a
 * text found by its key over the one stored with the option.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { countOptions } from './countAnswers.ts'
import { createOptions, textOf } from './pollOptions.ts'

test.each([
  ['true-false', '', ['True', 'False']],
  ['yes-no-other', '', ['Yes', 'No', "Don't know"]],
  ['scale', 'confidence', ['Not at all sure', 'Not very sure', 'Fairly sure', 'Sure', 'Very sure']],
  ['scale', 'generic', ['1', '2', '3', '4', '5']],
] as const)(
  'students and co-teachers read the options of a %s %s poll in their own language',
  (kind, choice, texts) => {
    Object.assign(lang, root)
    const written = createOptions(kind, choice)
    expect(written.map(({ optionText }) => optionText)).toEqual(texts)
    // Mimics a poll written in another language. Generic scale options have no textKey, so their
    // stored "1" to "5" must stay: nothing else could supply them.
    const abroad = written.map((option) => (option.textKey ? { ...option, optionText: 'Ganz sicher' } : option))
    expect(abroad.map(textOf)).toEqual(texts)
    expect(countOptions({ id: 'poll', activityOptions: abroad }).map(({ label }) => label)).toEqual(texts)
  },
)
