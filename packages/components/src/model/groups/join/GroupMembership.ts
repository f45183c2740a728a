/** A person's relation to one group. */
export const GroupMembership = {
  NONE: 0,
  /** A request to join waits for an answer. */
  INTERESTED: 1,
  MEMBER: 2,
} as const
export type GroupMembership = (typeof GroupMembership)[keyof typeof GroupMembership]
