import type {CommunityMemberRecord, CommunityMembers} from '@/model/groups/communityRecords'
import {SortByFullName} from '@/model/members/memberOrder'
import type {RoleAssignments, RoleRecord} from '@/model/roles/roleRecords'

type MemberSection = 'all' | 'inactive' | 'pending' | 'role-members' | 'search'

export type SectionHeader = {
  collapsible: boolean
  count: number
  icon?: string
  id: string
  itemType: 'header'
  label: string
  section: MemberSection
}
export type MemberEntry = {
  itemType: 'member'
  /** For a pending invite: only the name, with the invite's id. */
  member: CommunityMemberRecord
  roleId?: string
  section: MemberSection
  sectionIndex: number
}

type Section = {
  icon?: string
  id: string
  label: string
  people: readonly CommunityMemberRecord[]
  section: MemberSection
}

/** A flat list of each section's header and, unless it is collapsed, its members. */
export const listEntries = (
  sections: readonly Section[],
  collapsed: Readonly<Record<string, boolean>>,
): (MemberEntry | SectionHeader)[] =>
  sections.flatMap(({people, ...header}) => {
    if (people.length === 0) return []
    const {id, section} = header
    const collapsible = section !== 'search'
    const shown = collapsible && collapsed[id] ? [] : people
    return [
      {...header, collapsible, count: people.length, itemType: 'header'},
      ...shown.flatMap((member, sectionIndex): MemberEntry[] =>
        member.id
          ? [
              {
                itemType: 'member',
                member,
                ...(section === 'role-members' && {roleId: id}),
                section,
                sectionIndex,
              },
            ]
          : [],
      ),
    ]
  })

/** The public roles with their members, sorted by name. */
export const groupByRole = (
  roles: readonly RoleRecord[],
  assignments: RoleAssignments,
  members: CommunityMembers,
) =>
  roles
    .filter(({secret}) => !secret)
    .map(role => ({
      members: (assignments[role.id]?.memberUserIds ?? [])
        .flatMap(userId => members[userId] ?? [])
        .sort(SortByFullName),
      role,
    }))
