import '#ui-kit/styles/index.css'
import { observable } from 'mobx'
import { observer } from 'mobx-react-lite'
import { createRoot } from 'react-dom/client'
import { Route, Router } from 'wouter'

/** The web application's libraries and requests without the application, and then a heading. */

/** What the application asks for at once stands together; each group needs the answers of the one before. */
const { groups } = window as unknown as { groups: { url: string; method: string; body?: string }[][] }
const answers = observable.array<unknown>()

for (const group of groups) {
  await Promise.all(
    group.map(async ({ url, ...request }) => {
      const response = await fetch(url, { ...request, headers: { 'Content-Type': 'application/json' } })
      answers.push(await response.text())
    }),
  )
}

const Heading = observer(() => (
  <main>
    <h1>{answers.length} answers</h1>
  </main>
))

createRoot(document.getElementById('root')!).render(
  <Router>
    <Route path="*">
      <Heading />
    </Route>
  </Router>,
)
