import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'

/** The icon of a lesson, an assessment or an activity. */
export function getResourceIcon(objectType?: string): string | undefined {
  const hasIcon = objectType === 'LESSON' || objectType === 'ASSESSMENT' || objectType === 'LEARNINGACTIVITY'
  return hasIcon ? DRIVE_CONSTANTS.ICONS[objectType] : undefined
}
