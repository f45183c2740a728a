/** Waits for the payments area: nobody pays for a membership yet, and nobody has asked to. */
export type MembershipStatusRecord = {status?: string; timestampLastUpdate?: number}

const nobody: Readonly<Record<string, never>> = Object.freeze({})

/** By user id. */
export const selectActiveGroupAllMembershipStatus = (
  _state: unknown,
): Record<string, MembershipStatusRecord> => nobody

/** The plan that a person asks for, by group id, then by user id. */
export const selectStripeMembershipPlanRequests = (
  _state: unknown,
): Record<string, Record<string, string>> => nobody
