import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useRef} from 'react'
import {PrivateInfoQueryKey} from '../../../../model/account/privateInfo/usePrivateInfoQuery'

/**
 * Whoever asks to join tells the group's leaders something, and takes it along when they leave or take
 * their request back. A leader may have looked before either.
 */
export const useCurrentAnswers = (communityId: string, memberId: string, isThere: boolean) => {
  const queryClient = useQueryClient()
  const wasThere = useRef(false)
  useEffect(() => {
    const queryKey = PrivateInfoQueryKey(communityId, memberId)
    const hadNoAnswers = queryClient.getQueryData(queryKey) === null
    if (isThere && hadNoAnswers) void queryClient.invalidateQueries({queryKey})
    if (wasThere.current && !isThere) void queryClient.resetQueries({queryKey})
    wasThere.current = isThere
  }, [communityId, isThere, memberId, queryClient])
}
