import { type ComponentType, Suspense } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import './charts.css'

const load = () => import('./drawings.tsx')

/** The one way to the chart library, whose code is fetched when a chart is first drawn. */
export const ReportCharts = {
  PieChart: onDemand(async () => (await load()).PieDrawing),
  ResponsiveLineChart: onDemand(async () => (await load()).LineDrawing),
  ResponsiveBarChart: onDemand(async () => (await load()).BarDrawing),
}

/** A drawing says nothing to a screen reader: whoever shows one puts its figures beside it. */
function onDemand<Props extends object>(find: () => Promise<ComponentType<Props>>): ComponentType<Props> {
  const Drawing = lazyPart(async () => ({ default: await find() })) as ComponentType<Props>
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each kind of chart
  return function Chart(props) {
    return (
      <div className="ov-report-chart" aria-hidden="true">
        <Suspense>
          <Drawing {...props} />
        </Suspense>
      </div>
    )
  }
}
