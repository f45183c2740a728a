/** A user's relation to a group. */
export const GroupMembership = {
  NONE: 0,
  /** The user has a pending join request. */
  INTERESTED: 1,
  MEMBER: 2,
} as const
export type GroupMembership = (typeof GroupMembership)[keyof typeof GroupMembership]
