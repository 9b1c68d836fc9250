// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root } from '#strings/root.ts'
import '#question-types/registry/QuestionTypeRegistry.tsx'
import { ReadOnlyQuestionView } from './ReadOnlyQuestionView.tsx'

// Fills the shared texts in place, as the views read them from `lang` when they render.
Object.assign(lang, root)

test('it shows the key of the question that it is given, also after one of the same type', async () => {
  const passage = { id: 'p', title: 'Giants', passageText: '<p>Whales are large.</p>' }
  // The registry is loaded on demand, so the text appears some time after `render`, and the test
  // has to poll for it.
  const view = new ReadOnlyQuestionView({ activitySchema: { ...SAMPLES.choice, passage } })
  const untilShown = (text: RegExp) => vi.waitFor(() => expect(document.body.textContent).toMatch(text), 20_000)
  await view.render(document.body.appendChild(document.createElement('div')))
  await untilShown(/Whales are large.*Which is a mammal.*Whale/)
  expect(document.body.textContent).not.toContain('Shark')

  // An empty passage id must hide the section: the `^` in the next pattern fails if the passage's
  // title or text still comes before the question.
  view.set('activitySchema', { ...SAMPLES.several, passage: { id: '' } })
  await untilShown(/^Which are even/)
  view.destroy()
}, 60_000)
