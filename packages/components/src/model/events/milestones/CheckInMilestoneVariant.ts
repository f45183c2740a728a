/** The check-ins of a member in a group that are celebrated. */
export const CheckInMilestoneVariant = {
  firstCheckIn: 'firstCheckIn',
  tenthCheckIn: 'tenthCheckIn',
} as const
export type CheckInMilestoneVariant =
  (typeof CheckInMilestoneVariant)[keyof typeof CheckInMilestoneVariant]

export const VariantToAttendanceCount: Readonly<Record<CheckInMilestoneVariant, number>> =
  Object.freeze({firstCheckIn: 1, tenthCheckIn: 10})

/** @public */
export const AttendanceCountToMilestone: Readonly<Record<string, CheckInMilestoneVariant>> =
  Object.freeze({1: 'firstCheckIn', 10: 'tenthCheckIn'})

/** @public */
export const resolveVariantCheckInCount = (variant: string) => {
  const count = new Map<string, number>(Object.entries(VariantToAttendanceCount)).get(variant)
  if (!count) throw new Error(`Unknown variant "${variant}"`)
  return count
}
