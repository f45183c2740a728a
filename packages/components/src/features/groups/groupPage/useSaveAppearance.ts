import {useLoggingService} from '../../analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import {writeWhileConnected} from '../../data/writeWhileConnected'
import {useAppDispatch} from '../../store/useAppDispatch'
import {CommunityFirebase} from '../CommunityFirebase'
import type {CommunityProfileRecord} from '../communityProfileRecord'
import {CommunityProfilesFirebase} from '../CommunityProfilesFirebase'
import type {GroupAppearance} from './appearanceRules'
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
