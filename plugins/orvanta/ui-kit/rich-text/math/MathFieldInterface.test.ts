// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { TYPED_FORMULAS } from './TYPED_FORMULAS.ts'

// Outside of a browser the library's name leads to a part of it that has no field.
vi.mock('mathlive', () => vi.importActual('../../../../../node_modules/mathlive/mathlive.min.mjs'))
Object.assign(document, { fonts: { ready: Promise.resolve() } })

const { MathFieldInterface } = await import('./MathFieldInterface.ts')
const field = MathFieldInterface.MathField(document.body.appendChild(document.createElement('div')))

test.each(Object.entries(TYPED_FORMULAS))('%s is written as it is meant', (typed, latex) => {
  field.latex('')
  field.type(typed)
  expect(field.latex()).toBe(latex)
})
