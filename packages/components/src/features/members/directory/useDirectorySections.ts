import {useIsFocused} from '@react-navigation/native'
import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import {selectUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {isSettled} from '@/model/data/calls/queryStatus'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectAllIcebreakerResponsesForCommunity} from '@/model/members/icebreakerSelectors'
import {SortByFullName} from '@/model/members/memberOrder'
import {
  selectActiveCommunityMembers,
  selectActiveCommunityMembers_AllSorted,
  selectActiveUserIsAdminInActiveCommunity,
} from '@/model/members/memberSelectors'
import {useRoleAssignmentsQuery} from '@/model/roles/roleQueries'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {
  type CommunityInvitees,
  getInviteeName,
  useCommunityInviteesQuery,
} from './communityInvitees'
import {groupByRole, type listEntries} from './memberEntries'
import {searchMembers} from './memberSearch'

const noAssignments = {}
const noInvitees: CommunityInvitees = {}

const useVisibleRoleGroupings = (communityId: string) => {
  const roles = useVisibleRoles(communityId)
  const members = useSelector(selectActiveCommunityMembers)
  const assignments = useRoleAssignmentsQuery({communityId}, {enabled: useIsFocused()})
  const {data} = assignments
  const state = useCommunityStateQuery({communityId})
  return {
    areRolesLoaded: isSettled(assignments) && isSettled(state),
    roleGroups: useMemo(
      () => groupByRole(roles, data ?? noAssignments, members),
      [data, members, roles],
    ),
  }
}

/** The search results or, without a search, all members grouped by role and status. */
export const useDirectorySections = (communityId: string, search: string) => {
  const {t} = useTranslation()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const members = useSelector(selectActiveCommunityMembers_AllSorted)
  const profiles = useSelector(selectUserProfiles)
  const answers = useSelector((state: RootState) =>
    selectAllIcebreakerResponsesForCommunity(state, communityId),
  )
  const found = useMemo(
    () => searchMembers(members, search, {answers, profiles}),
    [answers, members, profiles, search],
  )
  const {areRolesLoaded, roleGroups} = useVisibleRoleGroupings(communityId)
  const {data: invitees = noInvitees} = useCommunityInviteesQuery(communityId)

  const sections = useMemo((): Parameters<typeof listEntries>[0] => {
    const all = {label: t('members:allMembers'), people: found}
    if (search !== '') return [{...all, id: 'search', section: 'search'}]
    const roleSections = roleGroups.map(({members: people, role}) => ({
      icon: role.icon,
      id: role.id,
      label: role.name ?? '',
      people,
      section: 'role-members' as const,
    }))
    const invited = Object.entries(invitees)
      .map(([id, invitee]) => ({fullName: getInviteeName(invitee), id}))
      .sort(SortByFullName)
    return [
      ...roleSections,
      {...all, id: 'all', section: 'all'},
      ...(isAdmin
        ? [
            {
              id: 'pending',
              label: t('members:pendingInvites'),
              people: invited,
              section: 'pending' as const,
            },
            {
              id: 'inactive',
              label: t('members:inactiveMembers'),
              people: members.filter(({hidden}) => hidden),
              section: 'inactive' as const,
            },
          ]
        : []),
    ]
  }, [found, roleGroups, invitees, isAdmin, members, search, t])
  return {areSectionsLoaded: areRolesLoaded || search !== '', sections}
}
