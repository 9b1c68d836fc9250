import type { ReactNode } from 'react'

export interface FactListProps {
  className?: string
  facts: [term: string, value: ReactNode][]
}

/** Terms with their values; those without one are left out. */
export function FactList({ className, facts }: FactListProps) {
  return (
    <dl className={className}>
      {facts
        .filter(([, value]) => value || value === 0)
        .map(([term, value]) => (
          <div key={term}>
            <dt>{term}</dt>
            <dd>{value}</dd>
          </div>
        ))}
    </dl>
  )
}
