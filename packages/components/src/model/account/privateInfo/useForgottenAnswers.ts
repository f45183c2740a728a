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
 * The back end forgets what somebody told a group's leaders once they have left it, or taken their
 * request back. The device does too, or it would not ask again when they return.
 */
export const useForgottenAnswers = () => {
  const client = useQueryClient()
  const userId = useSelector(selectActiveUserId)
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  const askedIds = useSelector(selectProspectiveCommunityIds)
  const known = useRef<readonly string[]>([])
  useEffect(() => {
    const groupIds = [...joinedIds, ...askedIds]
    const leftIds = known.current.filter(groupId => !groupIds.includes(groupId))
    known.current = groupIds
    for (const groupId of leftIds) {
      client.setQueryData<MemberPrivateInfo | null>(
        PrivateInfoQueryKey(groupId, userId),
        answers => (answers ? null : answers),
      )
    }
  }, [askedIds, client, joinedIds, userId])
}
