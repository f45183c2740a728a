import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectProspectiveCommunityIds,
} from '@/model/auth/settings/userSettingsSelectors'
import type {MemberPrivateInfo} from './privateInfoRecords'
import {PrivateInfoQueryKey} from './usePrivateInfoQuery'

/**
 * Clears cached private info of groups that the user has left, or whose join request they have
 * withdrawn. The back end deletes it then, and a stale cache would keep the app from asking again
 * when they return.
 */
export const useClearPrivateInfoOfLeftGroups = () => {
  const client = useQueryClient()
  const userId = useSelector(selectActiveUserId)
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  const prospectiveIds = useSelector(selectProspectiveCommunityIds)
  const previousIds = useRef<readonly string[]>([])
  useEffect(() => {
    const groupIds = [...joinedIds, ...prospectiveIds]
    const leftIds = previousIds.current.filter(groupId => !groupIds.includes(groupId))
    previousIds.current = groupIds
    for (const groupId of leftIds) {
      client.setQueryData<MemberPrivateInfo | null>(
        PrivateInfoQueryKey(groupId, userId),
        answers => (answers ? null : answers),
      )
    }
  }, [prospectiveIds, client, joinedIds, userId])
}
