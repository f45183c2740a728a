import {isInactiveProfile} from '../../../components/src/model/groups/leaving/isInactiveProfile.ts'
import type {Database, Path} from '../database/Database.ts'
import type {DatabaseTrigger} from '../World.ts'
import {readGroup} from './groups.ts'
import type {GroupProfile} from './groups.ts'
import {findMember} from './membership.ts'

/** What the join button reads, repeated from the group's own record. */
function repeatGroupSettings(database: Database, groupId: string) {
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
    // The app takes the support team's members for staff.
    [`${profile}/newMemberApprovalPolicy`]: record.type === 'support' ? 'manual' : policy,
  })
  if (!isPrivate && !hasOpened) return
  // Who belongs to it is open to everybody as long as the group is.
  const changed = Object.keys(database.read<object>(`communityMembers/${groupId}`) ?? {})
    .filter(userId => isPrivate || !database.read(hiddenPath(groupId, userId)))
    .map(userId => [`userProfiles/${userId}/groups/${groupId}`, isPrivate ? null : true] as const)
    .filter(([path, value]) => database.read(path) !== value)
  if (changed.length > 0) database.write(Object.fromEntries(changed))
}

const hiddenPath = (groupId: string, userId: string) =>
  `userSettings/${userId}/groupSettings/${groupId}/isHiddenOnProfile`

/** Whoever hides a group on their profile stays hidden, also after it was private for a while. */
function keepChoice(database: Database, groupId: string, userId: string) {
  if (!findMember(database, groupId, userId) || readGroup(database, groupId)?.isPrivate) return
  const isHidden = database.read(`userProfiles/${userId}/groups/${groupId}`) === null || null
  const path = hiddenPath(groupId, userId)
  if (database.read(path) !== isHidden) database.write({[path]: isHidden})
}

/** A card of the search shows no more than three lines. */
const cutToCard = (description = '') =>
  description.length > 200 ? `${[...description].slice(0, 200).join('').trimEnd()}…` : description

/** Groups that want to be found stand in the index that the search by name reads. */
function indexGroup(database: Database, groupId: string) {
  const profile = readGroup(database, groupId)
  const entry =
    profile && !profile.isPrivate && !isInactiveProfile(profile)
      ? {
          communityName: profile.communityName,
          description: cutToCard(profile.description),
          heroImageUrl: profile.heroImageUrl,
          iconUrl: profile.iconUrl,
          locationName: profile.locationName,
          memberCount: profile.metrics?.countActiveMembers,
        }
      : null
  database.write({[`communitySearchIndex/${groupId}`]: entry})
}

/** Whom a leader chooses to greet newcomers may have left before that is saved. */
function forgetFormerGreeter(database: Database, groupId: string) {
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
    const isRepeated = !field || ['name', 'settings', 'type'].includes(field)
    if (area === 'communities' && isRepeated) settings.add(id)
    if (area === 'communityProfiles') profiles.add(id)
    if (area === 'welcomeMessages') forgetFormerGreeter(database, id)
    if (area === 'userProfiles' && field === 'groups' && key) keepChoice(database, key, id)
    // Whoever takes a request to join back also leaves the group's list of requests.
    const request = field === 'prospectiveCommunities' && key && ['communityProspects', key, id]
    if (area !== 'userSettings' || !request) continue
    if (!database.get([area, id, field, key]) && database.get(request)) withdrawn.push(request)
  }
  for (const groupId of settings) repeatGroupSettings(database, groupId)
  for (const groupId of profiles) indexGroup(database, groupId)
  if (withdrawn.length > 0) database.apply(withdrawn.map(path => [path, null]))
}
