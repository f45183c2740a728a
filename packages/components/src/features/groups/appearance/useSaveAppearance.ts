import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import type {GroupAppearance} from '@/model/groups/profile/appearanceRules'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Groups have one link each. */
export const isLinkTaken = (error: unknown) =>
  error instanceof Error && 'code' in error && error.code === 'already-exists'

export const useSaveAppearance = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()

  return async (
    changes: Partial<GroupAppearance>,
    isPrivate: boolean | undefined,
    read: GroupAppearance,
  ) => {
    let asRead = read
    if (changes.vanityUrl) {
      const answer = await saveCommunityProfile(communityId, changes, logger, asRead)
      if (answer.isLinkTaken) {
        throw new FirebaseFunctionsError({code: 'already-exists', message: 'The link is taken'})
      }
      asRead = {...asRead, ...changes}
    }
    await Promise.all([
      dispatch(CommunityProfilesFirebase.UpdateCommunityProfile(communityId, changes, asRead)),
      isPrivate !== undefined &&
        CommunityFirebase.UpdateCommunitySettings(
          communityId,
          {isPrivate},
          {isPrivate: !isPrivate},
        ),
    ])
  }
}
