import './polling-thumbnail.css'

/** Stands for a poll card in strips of cards. */
function PollingThumbnailCard({ width, height = 0 }: { width?: number; height?: number }) {
  return (
    <div className="polling-thumbnail-card" style={{ width, height }}>
      <span className="p-icon-results-bars" style={{ fontSize: `${Math.round(height * 0.02)}em` }} aria-hidden="true" />
    </div>
  )
}

export default PollingThumbnailCard
