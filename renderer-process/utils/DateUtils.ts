export { DateFormatter as DateUtils } from '#foundation/utils/DateFormatter.ts'
