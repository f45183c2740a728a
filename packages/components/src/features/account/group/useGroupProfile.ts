import {useMemo} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserProfile} from '@/model/auth/profiles/userProfilesSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  selectActiveCommunitySettings,
  selectCommunityMember,
} from '@/model/groups/communitiesSelectors'
import type {IcebreakerSpec} from '@/model/groups/communityRecords'
import {selectOneMemberIcebreakerResponses} from '@/model/members/icebreakerSelectors'
import type {RootState} from '@/model/store/RootState'
import {answerKey, type GroupProfileValues, splitChanges} from './groupProfileForm'

/** Undefined while the member's record is loading. */
export const useStoredGroupProfile = (
  communityId: string,
  questions: readonly IcebreakerSpec[],
): GroupProfileValues | undefined => {
  const userId = useSelector(selectActiveUserId)
  const answers = useSelector((state: RootState) =>
    selectOneMemberIcebreakerResponses(state, communityId, userId),
  )
  const isShown = Boolean(useSelector(selectActiveUserProfile)?.groups?.[communityId])
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  return useMemo(
    () =>
      member && {
        ...Object.fromEntries(
          questions.map(({fieldId = ''}) => [
            answerKey(fieldId),
            answers[fieldId]?.valueString ?? '',
          ]),
        ),
        isShown,
        memberSinceMonth: member.memberSinceMonth ?? '',
        memberSinceYear: member.memberSinceYear ?? 0,
      },
    [answers, isShown, member, questions],
  )
}

/** Saves each part where it is stored. The first error stops saving, and the changes stay in the form. */
export const useSaveGroupProfile = (communityId: string) => {
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  const isPrivate = useSelector(selectActiveCommunitySettings)?.isPrivate
  return async (changes: Partial<GroupProfileValues>) => {
    logger.logEvent(AnalyticsEvent.SUBMIT_START)
    const {answers, memberSince} = splitChanges(changes as GroupProfileValues)
    if (Object.keys(memberSince).length > 0) {
      await FirebaseFunctionsCallable({
        logger,
        name: 'api-update',
        payload: {communityId, ...memberSince, type: 'communityMember'},
      })
    }
    const writes: Record<string, unknown> = Object.fromEntries(
      Object.entries(answers).map(([fieldId, text]) => [
        databasePath`/memberFieldResponses/${communityId}/${userId}/${fieldId}/valueString`,
        text,
      ]),
    )
    // If the group has become private, the next save removes it from the public profile.
    if (isPrivate || 'isShown' in changes) {
      const isShown = !isPrivate && changes.isShown
      writes[databasePath`/userProfiles/${userId}/groups/${communityId}`] = isShown || null
    }
    if (Object.keys(writes).length > 0) {
      await writeWhileConnected(() => FirebaseDatabase().ref().update(writes))
    }
    logger.logEvent(AnalyticsEvent.SUBMIT_SUCCESS)
  }
}
