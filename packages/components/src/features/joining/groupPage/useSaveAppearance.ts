import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../../model/data/FirebaseFunctionsCallable'
import {writeWhileConnected} from '../../../model/data/writeWhileConnected'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {CommunityFirebase} from '../../../model/groups/CommunityFirebase'
import type {CommunityProfileRecord} from '../../../model/groups/profile/communityProfileRecord'
import {CommunityProfilesFirebase} from '../../../model/groups/profile/CommunityProfilesFirebase'
import type {GroupAppearance} from '../../../model/groups/profile/appearanceRules'
import {GroupAppearanceFormState} from './GroupAppearanceFormContext'

const {OPEN, UNKNOWN_ERROR, VANITY_URL_ALREADY_IN_USE} = GroupAppearanceFormState

export const useSaveAppearance = (communityId: string, profile: CommunityProfileRecord) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()

  /** Answers how the form goes on; `isPrivate` only when that has changed. */
  return async (appearance: GroupAppearance, isPrivate: boolean | undefined) => {
    try {
      if (appearance.vanityUrl && appearance.vanityUrl !== profile.vanityUrl) {
        const {data} = await FirebaseFunctionsCallable<{statusCode?: string} | null>({
          logger,
          name: 'community-updateCommunityProfile',
          payload: {communityId, communityProfile: appearance},
        })
        if (data?.statusCode === 'vanity-url-already-exists') return VANITY_URL_ALREADY_IN_USE
      }
      await writeWhileConnected(() =>
        Promise.all([
          dispatch(CommunityProfilesFirebase.UpdateCommunityProfile(communityId, appearance)),
          isPrivate !== undefined &&
            CommunityFirebase.UpdateCommunitySettings(communityId, {isPrivate}),
        ]),
      )
      return OPEN
    } catch (error) {
      const isTaken = error instanceof Error && 'code' in error && error.code === 'already-exists'
      return isTaken ? VANITY_URL_ALREADY_IN_USE : UNKNOWN_ERROR
    }
  }
}
