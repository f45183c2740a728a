import type {
  MembershipType,
  PaidMembershipSettingsRecord,
  PaidMembershipSettingsUpdates,
} from '@/model/payments/membershipRecords'
import type {RoleRecord} from '@/model/roles/roleRecords'

export type SettingsForm = {
  /** Undefined until the group's roles have loaded. */
  exemptRoleIds: readonly string[] | undefined
  freeTrialNumDays: number
  leaderMessage: string
  membershipType: MembershipType
}

export const toSettingsForm = (
  settings: PaidMembershipSettingsRecord | null,
  roles: readonly RoleRecord[] | undefined,
  defaultMessage: string,
): SettingsForm => ({
  exemptRoleIds: roles
    ?.filter(({benefits, id}) => id && benefits?.paidMembershipExempt)
    .map(({id}) => id),
  freeTrialNumDays: settings?.freeTrialNumDays ?? 0,
  leaderMessage: settings?.leaderMessage?.body || defaultMessage,
  membershipType: settings?.membershipType === 'required' ? 'required' : 'supporting',
})

/** A user who changes the message becomes its author. */
export const toSettingsUpdates = (
  {exemptRoleIds, freeTrialNumDays, leaderMessage: body, membershipType}: SettingsForm,
  {
    active,
    settings,
    userId,
  }: {active: boolean; settings: PaidMembershipSettingsRecord | null; userId: string},
): PaidMembershipSettingsUpdates => {
  const stored = settings?.leaderMessage
  const isSupporting = membershipType === 'supporting'
  const authorId = (body === stored?.body && stored.authorId) || userId
  return {
    active,
    ...(exemptRoleIds && {exemptRoleIds}),
    freeTrialNumDays: isSupporting ? 0 : freeTrialNumDays,
    leaderMessage: isSupporting ? {authorId, body} : {},
    membershipType,
  }
}
