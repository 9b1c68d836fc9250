/** Stands in a field that needs another look. */
export function WarningMark({ tooltip }: { tooltip?: string }) {
  return <span className="warning p-icon-warning" data-tt="tooltip" data-placement="bottom" title={tooltip} />
}
