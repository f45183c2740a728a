import {isInactiveProfile} from '../../../components/src/model/groups/leaving/isInactiveProfile.ts'
import type {Database, Path} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'
import {readGroup} from './groups.ts'
import type {GroupProfile} from './groups.ts'
import {findMember} from './membership.ts'

/** Copies the settings that the join button needs into the public profile. */
function updateGroupProfile(database: Database, groupId: string) {
  const record = database.read<{name?: string; settings?: GroupProfile; type?: string}>(
    `communities/${groupId}`,
  )
  if (!record) return
  const profile = `communityProfiles/${groupId}`
  const isPrivate = record.settings?.isPrivate ?? false
  const hasOpened = !isPrivate && readGroup(database, groupId)?.isPrivate === true
  const policy = record.settings?.newMemberApprovalPolicy ?? 'automatic'
  database.write({
    [`${profile}/communityName`]: record.name,
    [`${profile}/isPrivate`]: isPrivate,
    // The app treats members of the support group as staff.
    [`${profile}/newMemberApprovalPolicy`]: record.type === 'support' ? 'manual' : policy,
  })
  if (!isPrivate && !hasOpened) return
  // Profiles show a user's groups only while these are public.
  const changed = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
    .filter(userId => isPrivate || !database.read(hiddenPath(groupId, userId)))
    .map(userId => [`userProfiles/${userId}/groups/${groupId}`, isPrivate ? null : true] as const)
    .filter(([path, value]) => database.read(path) !== value)
  if (changed.length > 0) database.write(Object.fromEntries(changed))
}

export const hiddenPath = (groupId: string, userId: string) =>
  `userSettings/${userId}/groupSettings/${groupId}/isHiddenOnProfile`

/** Remembers that the user hides a group on their profile, for when a private group becomes public again. */
function storeProfileVisibility(database: Database, groupId: string, userId: string) {
  if (!findMember(database, groupId, userId) || readGroup(database, groupId)?.isPrivate) return
  const isHidden = database.read(`userProfiles/${userId}/groups/${groupId}`) === null || null
  const path = hiddenPath(groupId, userId)
  if (database.read(path) !== isHidden) database.write({[path]: isHidden})
}

/** Search results show three lines at most. */
const truncateDescription = (description = '') =>
  description.length > 200 ? `${[...description].slice(0, 200).join('').trimEnd()}…` : description

/** Updates the entry of a public group in the search index. */
function indexGroup(database: Database, groupId: string) {
  const profile = readGroup(database, groupId)
  const entry =
    profile && !profile.isPrivate && !isInactiveProfile(profile)
      ? {
          communityName: profile.communityName,
          description: truncateDescription(profile.description),
          heroImageUrl: profile.heroImageUrl,
          iconUrl: profile.iconUrl,
          locationName: profile.locationName,
          memberCount: profile.metrics?.countActiveMembers,
        }
      : null
  database.write({[`communitySearchIndex/${groupId}`]: entry})
}

/** The new greeter may have left the group before the setting is saved. */
function removeFormerGreeter(database: Database, groupId: string) {
  const path = `welcomeMessages/${groupId}/greeterUserId`
  const greeterId = database.read<string>(path)
  if (greeterId && !findMember(database, groupId, greeterId)) database.write({[path]: null})
}

export const onGroupsChanged: DatabaseTrigger = ({database}, paths) => {
  const settings = new Set<string>()
  const profiles = new Set<string>()
  const withdrawn: Path[] = []
  for (const [area, id, field, key] of paths) {
    if (!id) continue
    const isCopiedToProfile = !field || ['name', 'settings', 'type'].includes(field)
    if (area === 'communities' && isCopiedToProfile) settings.add(id)
    if (area === 'communityProfiles') profiles.add(id)
    if (area === 'welcomeMessages') removeFormerGreeter(database, id)
    if (area === 'userProfiles' && field === 'groups' && key)
      storeProfileVisibility(database, key, id)
    // When a user withdraws a join request, also removes it from the group's list.
    const request = field === 'prospectiveCommunities' && key && ['communityProspects', key, id]
    if (area !== 'userSettings' || !request) continue
    if (!database.get([area, id, field, key]) && database.get(request)) withdrawn.push(request)
  }
  for (const groupId of settings) updateGroupProfile(database, groupId)
  for (const groupId of profiles) indexGroup(database, groupId)
  if (withdrawn.length > 0) database.apply(withdrawn.map(path => [path, null]))
}
