// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { Button } from '../../elements/buttons/Button.tsx'
import { LegacyView } from './LegacyView.tsx'

/**
 * A small view that records in `steps` which stages of its life it has passed. Its fields use
 * `declare`, which emits no initialiser, so what `init` sets survives construction.
 */
class Greeting extends LegacyView {
  declare name: string
  declare steps: string[]

  override get EVENTS() {
    return { ...super.EVENTS, GREETED: 'greeted' }
  }

  override init(options: object) {
    // The default stands before the options, so a given name replaces it.
    super.init({ name: 'nobody', ...options })
    this.steps = ['init']
  }

  override _tplContent() {
    return <p>Hello {this.name}</p>
  }

  override afterRender() {
    super.afterRender()
    this.steps.push(`after ${this.element?.textContent}`)
  }
}

// The views are drawn straight into the body, and several tests count its children or compare its
// text.
beforeEach(() => document.body.replaceChildren())

test('a view is drawn after the running code and follows its fields until it is destroyed', async () => {
  const view = new Greeting({ name: 'Ada' })
  const rendering = view.render(document.body)
  // `render` puts the drawing off to a microtask, so right after the call there is no element yet.
  expect([document.body.childElementCount, view.view, view.isRenderComplete]).toEqual([0, undefined, false])
  await rendering
  expect([view.steps, view.isRenderComplete]).toEqual([['init', 'after Hello Ada'], true])
  view.set('name', 'Grace')
  // The redraw needn't be finished when `set` returns, so the test waits for the text.
  await vi.waitFor(() => expect(document.body.textContent).toBe('Hello Grace'))
  view.destroy()
  expect([document.body.childElementCount, view.view]).toEqual([0, undefined])
})

test('a view destroyed before it is drawn never appears', async () => {
  const view = new Greeting()
  const rendering = view.render(document.body)
  // Destroyed before the microtask runs: `draw` sees this first and returns, so the promise is
  // fulfilled although `afterRender` has never run.
  view.destroy()
  await rendering
  expect([document.body.childElementCount, view.steps]).toEqual([0, ['init']])
})

test('a field initialiser that would undo what init has set is caught', () => {
  class Forgetful extends Greeting {
    /**
     * Field initialisers of a subclass run after the base's constructor, and so after `init`; this
     * one would put its own value over "Ada".
     */
    override name = ''
  }
  expect(() => new Forgetful({ name: 'Ada' })).toThrow('Forgetful: "name" is initialised after "init" has set it')
  class Careful extends Greeting {
    /**
     * `init` sets no `count`, so this initialiser undoes nothing and is accepted.
     */
    count = 1
  }
  expect(new Careful({ name: 'Ada' })).toMatchObject({ name: 'Ada', count: 1 })
})

test('classes can also be extended by a table of members', () => {
  // `extend` merges plain tables with those of the base and replaces other members. That is why
  // `EVENTS` holds both names, on the view as on the prototype.
  const Loud = Greeting.extend({
    EVENTS: { SHOUTED: 'shouted' },
    init(options: object) {
      // A member of a table has no `super` that leads to `Greeting`, so the base's `init` is
      // called through `fn`. It has to run first, since it sets up the view and its name.
      Greeting.fn.init.call(this, options)
      this.set('name', `${this.get('name')}!`)
    },
  })
  const view = new Loud({ name: 'Ada' })
  expect([view.get('name'), view.EVENTS, Loud.fn.EVENTS]).toEqual([
    'Ada!',
    { GREETED: 'greeted', SHOUTED: 'shouted' },
    { GREETED: 'greeted', SHOUTED: 'shouted' },
  ])
})

test('a newer element stands in an older screen as the template of a plain view', async () => {
  // The option becomes a member of the view itself and hides the `_tplContent` of the class, so no
  // subclass is needed.
  const view = new LegacyView({ _tplContent: () => <Button text="Three posts" /> })
  await view.render(document.body)
  expect(document.body.textContent).toBe('Three posts')
  view.destroy()
})

test('a view inside another ends with it', async () => {
  class Outer extends LegacyView {
    override _tplContent() {
      return <i />
    }
  }
  const [outer, inner] = [new Outer(), new Greeting({ name: 'Ada' })]
  await outer.render(document.body)
  // The container is an element that the outer template has drawn, which places the inner view
  // within the outer one. Destroying the outer view then destroys the inner one, without `Outer`
  // keeping a reference to it.
  await inner.render(outer.element?.querySelector('i'))
  expect(inner.element?.textContent).toBe('Hello Ada')
  outer.destroy()
  expect([inner.view, document.body.childElementCount]).toEqual([undefined, 0])
})

test('a template that fails makes rendering fail and leaves other views alone', async () => {
  // Keeps the expected failure out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  class Broken extends LegacyView {
    override _tplContent(): never {
      throw new Error('no template')
    }
  }
  const view = new Greeting({ name: 'Ada' })
  await view.render(document.body)
  await expect(new Broken().render(document.body)).rejects.toThrow('no template')
  expect(view.element?.textContent).toBe('Hello Ada')
})

test('plug-ins are made for their view and end with it', async () => {
  const steps: unknown[] = []
  class Check extends LegacyView {
    override parentViewReady(parent: LegacyView) {
      // Records true just when the plug-in knows its view and that view is already rendered;
      // plug-ins are loaded after `isRenderComplete` has been set.
      steps.push(parent === this.pluginContainer && parent.isRenderComplete)
    }
    override destroy() {
      super.destroy()
      steps.push('destroyed')
    }
  }
  class Host extends LegacyView {
    override get defaultPlugins() {
      return [{ type: 'check', loader: async () => ({ default: Check }) }]
    }
  }
  const host = new Host()
  await host.render(document.body)
  // `render` doesn't wait for the loaders, so the plug-in may arrive after its promise is
  // fulfilled.
  await vi.waitFor(() => expect(steps).toEqual([true]))
  host.destroy()
  expect(steps).toEqual([true, 'destroyed'])
})
