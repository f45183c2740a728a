import {useQueryClient} from '@tanstack/react-query'
import {useRef} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {FirebaseCreateCommunity} from '@/model/groups/FirebaseCreateCommunity'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Creates the group, or renames it if it exists. Returns its id. */
export const useSaveGroupName = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const {BUILD_VARIANT_STRING} = useZorviConfig()
  /** Reused by retries: if only the response was lost, the group already exists. */
  const firstAttempt = useRef<{name: string; requestId: string}>(undefined)

  const rename = (communityId: string, name: string) =>
    saveCommunityProfile(communityId, {communityName: name}, logger)

  return async (knownId: string, name: string) => {
    if (knownId) {
      await rename(knownId, name)
      return knownId
    }
    firstAttempt.current ??= {name, requestId: randomUuid()}
    const communityId = await dispatch(
      FirebaseCreateCommunity(
        {
          buildVariant: BUILD_VARIANT_STRING,
          communityId: '',
          name,
          requestId: firstAttempt.current.requestId,
        },
        logger,
      ),
    )
    if (!communityId) throw new Error('The new group has no id')
    if (firstAttempt.current.name !== name) await rename(communityId, name)
    // The founder's roles are stored shortly after the group.
    setTimeout(
      () => void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)}),
      500,
    )
    logger.logEvent(AnalyticsEvent.COMMUNITY_CREATED, {communityId, name})
    return communityId
  }
}
