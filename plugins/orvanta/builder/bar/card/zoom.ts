/**
 * Bounds the view's scale, a factor: 8.25 becomes 8.
 */
export const ZOOM = Object.freeze({ min: 0.25, max: 8, step: 0.1 })

export const limitZoom = (scale: number): number => Math.min(ZOOM.max, Math.max(ZOOM.min, scale))
