export const MembershipFilter = {ALUMNI: 'alumni', NONE: '', TRIALING: 'trialing'} as const
export type MembershipFilter = (typeof MembershipFilter)[keyof typeof MembershipFilter]

const labels = new Map<string, string>([
  [MembershipFilter.ALUMNI, 'Alumni'],
  [MembershipFilter.TRIALING, 'Free trial members'],
])

/** @public */
export const MembershipFilterAsString = (filter: string) => labels.get(filter) ?? ''
