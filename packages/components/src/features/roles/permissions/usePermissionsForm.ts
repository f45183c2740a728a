import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  selectActiveCommunityId,
  selectActiveCommunitySettings,
} from '@/model/groups/communitiesSelectors'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {fetchStateNow, useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useUpdateRolePermissionsMutation} from '@/model/roles/roleMutations'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {type PermissionLists, readPermissionLists} from './permissionLists'

type PermissionsForm = PermissionLists & {newMemberApprovalPolicy: 'automatic' | 'manual'}

/** The lists as they are since the screen opened: another admin may have changed them lately. */
export const usePermissionsForm = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const settings = useSelector(selectActiveCommunitySettings)
  const {data, isError, isFetchedAfterMount, refetch} = useCommunityStateQuery({communityId})
  const {mutateAsync: updatePermissions} = useUpdateRolePermissionsMutation(communityId)
  useEffect(() => {
    if (communityId) void refetch()
  }, [communityId, refetch])

  const lists = isFetchedAfterMount && data ? readPermissionLists(data.communityRoles ?? []) : null
  const form = useRecordForm<PermissionsForm>({
    record: lists
      ? {
          ...lists,
          newMemberApprovalPolicy:
            (settings?.newMemberApprovalPolicy ?? 'automatic') === 'automatic'
              ? 'automatic'
              : 'manual',
        }
      : undefined,
    save: async ({newMemberApprovalPolicy, ...changedLists}) => {
      if (Object.keys(changedLists).length > 0) {
        const others = readPermissionLists((await fetchStateNow(communityId)).communityRoles ?? [])
        await updatePermissions({...others, ...changedLists, communityId, type: 'rolePermissions'})
      }
      if (newMemberApprovalPolicy) {
        await writeWhileConnected(() =>
          CommunityFirebase.UpdateCommunitySettings(communityId, {newMemberApprovalPolicy}),
        )
      }
    },
  })
  return {...form, communityId, hasFailed: isError && !lists, refetch}
}
