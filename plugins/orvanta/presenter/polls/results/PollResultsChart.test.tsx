// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import PollResultsChart from './PollResultsChart.tsx'

// Only a browser can draw them.
vi.mock('recharts', () => {
  // Each part the chart imports must be named here, as vitest throws on an export that its mock
  // lacks. All draw nothing, which leaves the legend.
  const parts = ['Bar', 'BarChart', 'CartesianGrid', 'LabelList', 'Pie', 'PieChart', 'Tooltip', 'XAxis', 'YAxis']
  return Object.fromEntries(parts.map((name) => [name, () => null]))
})

// The longest of the first labels has 17 characters, and 17 × 4 = 68 is over the room of 60. The
// second set gives 10 × 3 = 30.
test.each([
  ['whole in a legend where the bars cut them', ['Strongly disagree', 'Disagree', 'Agree', 'Strongly agree'], 4],
  ['under the bars alone where they have room', ['Yes', 'No', 'Don’t know'], 0],
])('a poll’s answers stand %s', async (_, labels, inLegend) => {
  const columns = labels.map((label) => ({ id: label, label, count: 1, color: '', names: [] }))
  await render(<PollResultsChart kind="bars" columns={columns} showNames={false} />)
  const legend = Array.from(document.querySelectorAll('.ov-poll-chart__legend li'), ({ textContent }) => textContent)
  expect(legend.map((text) => text.trim())).toEqual(labels.slice(0, inLegend).map((label) => `${label}: 1`))
})
