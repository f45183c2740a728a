import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import type {GroupAppearance} from '@/model/groups/profile/appearanceRules'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Whether saving failed because another group has the same link. */
export const isLinkTaken = (error: unknown) =>
  error instanceof Error && 'code' in error && error.code === 'already-exists'

export const useSaveAppearance = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()

  return async (
    changes: Partial<GroupAppearance>,
    isPrivate: boolean | undefined,
    loadedValues: GroupAppearance,
  ) => {
    let baseValues = loadedValues
    if (changes.vanityUrl) {
      const result = await saveCommunityProfile(communityId, changes, logger, baseValues)
      if (result.isLinkTaken) {
        throw new FirebaseFunctionsError({code: 'already-exists', message: 'The link is taken'})
      }
      baseValues = {...baseValues, ...changes}
    }
    await Promise.all([
      dispatch(CommunityProfilesFirebase.UpdateCommunityProfile(communityId, changes, baseValues)),
      isPrivate !== undefined &&
        CommunityFirebase.UpdateCommunitySettings(
          communityId,
          {isPrivate},
          {isPrivate: !isPrivate},
        ),
    ])
  }
}
