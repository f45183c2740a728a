import type {CommunityProfileRecord} from '../../../components/src/model/groups/profile/communityProfileRecord.ts'
import {type Check, isFlag, isRecordOf, isRecord, isText} from '../checks.ts'
import type {Database, Stored} from '../database/Database.ts'
import {isZone} from '../events/localTime.ts'

export type GroupProfile = Stored<CommunityProfileRecord>

/** Written by the back end only, or by separate callables. */
type ReadOnlyField =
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

/** Questions that new members have to answer before they can use the group. */
const isMemberSettings: Check = value =>
  isRecord(value) &&
  Object.entries(value).every(([field, setting]) =>
    field === 'customQuestions' ? isRecordOf(isText)(setting) : isFlag(setting),
  )

/** Profile fields that leaders can change, by a direct write or a callable. */
const editableProfileFields: Readonly<
  Record<Exclude<keyof CommunityProfileRecord, ReadOnlyField>, (value: unknown) => boolean>
> = {
  // A group always has a name.
  communityName: value => typeof value === 'string' && value.trim() !== '',
  description: isTextOrNone,
  heroImageUrl: isTextOrNone,
  iconUrl: isTextOrNone,
  locationName: isTextOrNone,
  newMemberSettings: value => value === null || isMemberSettings(value),
  requirements: isTextOrNone,
  timezone: value => value === null || value === '' || (isText(value) && isZone(value)),
}

export const isValidProfileChange = (field: string, value: unknown) =>
  Object.entries(editableProfileFields).some(([name, check]) => name === field && check(value))

export const readGroup = (database: Database, groupId: string) =>
  database.read<GroupProfile>(`communityProfiles/${groupId}`)

/** Groups without a time zone use New York's. */
export const zoneOfGroup = (database: Database, groupId: string) =>
  readGroup(database, groupId)?.timezone || 'America/New_York'
