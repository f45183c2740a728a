import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import type {RoleRecord} from '@/model/roles/roleRecords'
import type {RootState} from '@/model/store/RootState'

const noRoles: RoleRecord[] = []

/** A group's roles in order. Only admins see secret roles, not even the members who have them. */
export const useVisibleRoles = (communityId: string) => {
  const roles = useCommunityStateQuery({communityId}).data?.communityRoles ?? noRoles
  const isAdmin = useSelector((state: RootState) =>
    selectActiveUserIsAdminInCommunityId(state, communityId),
  )
  return useMemo(() => (isAdmin ? roles : roles.filter(({secret}) => !secret)), [isAdmin, roles])
}
