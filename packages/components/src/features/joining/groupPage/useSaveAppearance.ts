import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import type {GroupAppearance} from '@/model/groups/profile/appearanceRules'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {GroupAppearanceFormState} from './GroupAppearanceFormContext'

const {OPEN, VANITY_URL_ALREADY_IN_USE} = GroupAppearanceFormState

export const useSaveAppearance = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()

  /**
   * Gets what has changed, and what stood there when it was entered; answers how the form goes on, and
   * fails when nothing was saved.
   */
  return async (
    changes: Partial<GroupAppearance>,
    isPrivate: boolean | undefined,
    read: GroupAppearance,
  ) => {
    try {
      let asRead = read
      if (changes.vanityUrl) {
        const {isLinkTaken} = await saveCommunityProfile(communityId, changes, logger, asRead)
        if (isLinkTaken) return VANITY_URL_ALREADY_IN_USE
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
      return OPEN
    } catch (error) {
      const isTaken = error instanceof Error && 'code' in error && error.code === 'already-exists'
      if (isTaken) return VANITY_URL_ALREADY_IN_USE
      throw error
    }
  }
}
