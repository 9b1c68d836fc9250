/*
 * Joins a translated word and the local time, with dots because Windows allows no colons in file
 * names.
 */
import dayjs from 'dayjs'
import { i18n } from '#common/shell/i18n.ts'

export function nameOfWhiteboard(time: Date): string {
  return `${i18n.components.wheel.items.whiteboard} ${dayjs(time).format('YYYY-MM-DD HH.mm.ss')}`
}
