import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectCommunitySettings} from '@/model/groups/communitiesSelectors'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {
  fetchLatestCommunityState,
  useCommunityStateQuery,
} from '@/model/groups/useCommunityStateQuery'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {PermissionLists} from '@/model/roles/permissionLists'
import {useUpdateRolePermissionsMutation} from '@/model/roles/roleMutations'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {permissionMerges, toPermissionLists} from './permissionForm'

type PermissionsForm = PermissionLists & {newMemberApprovalPolicy: 'automatic' | 'manual'}

/** The permissions form, based on roles fetched after it opened: another admin may have changed them. */
export const usePermissionsForm = () => {
  const communityId = useInitialGroupId()
  const settings = useSelector(selectCommunitySettings)[communityId]
  const {data, isError, isFetchedAfterMount, refetch} = useCommunityStateQuery({communityId})
  const {mutateAsync: updatePermissions} = useUpdateRolePermissionsMutation(communityId)
  useEffect(() => {
    if (communityId) void refetch()
  }, [communityId, refetch])

  const readForm = (roles: readonly RoleRecord[] = []): PermissionsForm => ({
    ...toPermissionLists(roles),
    newMemberApprovalPolicy:
      (settings?.newMemberApprovalPolicy ?? 'automatic') === 'automatic' ? 'automatic' : 'manual',
  })
  const loadedState = isFetchedAfterMount ? data : null
  const form = useRecordForm<PermissionsForm>({
    merges: permissionMerges,
    readLatest: async () => readForm((await fetchLatestCommunityState(communityId)).communityRoles),
    record: loadedState ? readForm(loadedState.communityRoles) : undefined,
    save: async (
      {newMemberApprovalPolicy, ...changedLists},
      {newMemberApprovalPolicy: _, ...lists},
      {newMemberApprovalPolicy: __, ...asRead},
    ) => {
      if (Object.keys(changedLists).length > 0) {
        await updatePermissions({...lists, asRead, communityId, type: 'rolePermissions'})
      }
      if (newMemberApprovalPolicy) {
        await CommunityFirebase.UpdateCommunitySettings(
          communityId,
          {newMemberApprovalPolicy},
          {newMemberApprovalPolicy: settings?.newMemberApprovalPolicy},
        )
      }
    },
  })
  return {...form, communityId, hasFailed: isError && !loadedState, refetch}
}
