export const JPEG = 'image/jpeg'
/** Pictures of people are shown small. */
export const STORED_QUALITY = 0.3
