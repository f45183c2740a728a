import {type ReactNode, useEffect, useState} from 'react'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'

/**
 * Returns a benefit, or a placeholder to show instead. A cached list may be older than the notification that
 * opened the benefit, so it is fetched again before the benefit counts as deleted.
 */
export const useBenefit = (communityId: string, benefitId: string) => {
  const {data, dataUpdatedAt, isError, isFetching, refetch} = useCommunityStateQuery({communityId})
  const [openedAt] = useState(() => Date.now())
  const benefit = data?.benefits?.find(shown => shown.benefitId === benefitId)
  const isMissing = benefitId !== '' && !benefit
  const isListOld = isMissing && Boolean(data) && dataUpdatedAt < openedAt
  useEffect(() => {
    if (isListOld) void refetch()
  }, [isListOld, refetch])

  const isGone = isMissing && Boolean(data) && !isListOld
  let placeholder: ReactNode = <LoadingScreen />
  if (isError) placeholder = <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />
  else if (isGone) placeholder = <DeletedNote />
  return {benefit, isGone, placeholder}
}
