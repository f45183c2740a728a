import type {CommunityProfileRecord} from '../../../components/src/model/groups/profile/communityProfileRecord.ts'
import {type Check, isFlag, isListOf, isRecord, isText} from '../checks.ts'
import type {Database, Stored} from '../database/Database.ts'
import {isZone} from '../events/clock.ts'

export type GroupProfile = Stored<CommunityProfileRecord>

/** Written by the back end itself, or by ways of their own. */
type OwnField =
  | 'ambassadorUserIds'
  | 'communityId'
  | 'communityLogo'
  | 'countryCode'
  | 'donationsDemo'
  | 'eSignDocuments'
  | 'freeTrialNumDays'
  | 'hasGroupSearch'
  | 'isGroupFull'
  | 'isPrivate'
  | 'latestEventCreationTimestamp'
  | 'latestPendingEventTimestamp'
  | 'leaderMessage'
  | 'leadUserIds'
  | 'marketplaceId'
  | 'membershipAcceptedProductIds'
  | 'membershipLaunchedAt'
  | 'membershipPlans'
  | 'membershipType'
  | 'metrics'
  | 'newMemberApprovalPolicy'
  | 'paidEventCutoffInHours'
  | 'presentmentCurrency'
  | 'priorityAccess'
  | 'vanityUrl'

const isTextOrNone = (value: unknown) => value === null || typeof value === 'string'

/** What newcomers are asked: the group stays closed to all its members until they have answered. */
const isMemberSettings: Check = value =>
  isRecord(value) &&
  Object.entries(value).every(([field, asked]) =>
    field === 'customQuestions' ? isListOf(isText)(asked) : isFlag(asked),
  )

/** What those who lead a group may change of its profile, as it stands or through a callable. */
const editableProfileFields: Readonly<
  Record<Exclude<keyof CommunityProfileRecord, OwnField>, (value: unknown) => boolean>
> = {
  // A group is never without a name.
  communityName: value => typeof value === 'string' && value.trim() !== '',
  description: isTextOrNone,
  heroImageUrl: isTextOrNone,
  iconUrl: isTextOrNone,
  locationName: isTextOrNone,
  newMemberSettings: value => value === null || isMemberSettings(value),
  requirements: isTextOrNone,
  timezone: value => value === null || value === '' || (isText(value) && isZone(value)),
}

export const isProfileChange = (field: string, value: unknown) =>
  Object.entries(editableProfileFields).some(([name, check]) => name === field && check(value))

export const readGroup = (database: Database, groupId: string) =>
  database.read<GroupProfile>(`communityProfiles/${groupId}`)

/** A group that names no zone keeps the time of New York. */
export const zoneOfGroup = (database: Database, groupId: string) =>
  readGroup(database, groupId)?.timezone || 'America/New_York'
