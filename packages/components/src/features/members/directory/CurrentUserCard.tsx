import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {selectAllIcebreakerSpecs} from '@/model/members/icebreakerSelectors'
import {
  selectActiveCommunityMember,
  selectUserProfileCompletionPercentage,
} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type CurrentUserCardProps = {onPress: (userId: string, memberBucket: string) => void}

/** The signed-in user's own entry, with their profile's completion percentage. */
export function CurrentUserCard({onPress}: CurrentUserCardProps) {
  const userId = useSelector(selectActiveUserId)
  const guard = usePressGuard()
  const member = useSelector(selectActiveCommunityMember)
  const percentage = useSelector(selectUserProfileCompletionPercentage)
  // Waits for the group's icebreaker questions: they count too, and the percentage would drop once they load.
  const hasQuestions = useSelector(
    (state: RootState) => selectActiveCommunityId(state) in selectAllIcebreakerSpecs(state),
  )
  useLoadOwnAnswers(userId)

  const {aboutMe, fullName, interests, profilePhotoUrl, title} = member ?? {}
  const lines = title ? [title] : [aboutMe, interests].filter(Boolean)
  return (
    <ZorviCard style={styles.card}>
      <FadingPressable
        onPress={() => guard(() => onPress(userId, 'self'))}
        role="button"
        style={styles.row}
        testID={TestId.Members_CurrentUser}
      >
        <Avatar fetchUserProfile={false} photoUrl={profilePhotoUrl} size={43} userId={userId} />
        <View style={styles.texts}>
          <ZorviTypography numberOfLines={1} variant="body1-medium">
            {fullName || t('members:you')}
          </ZorviTypography>
          {lines.map((line, index) => (
            <ZorviTypography
              allowFontScaling={false}
              color={NewPalette.grey[500]}
              key={index}
              numberOfLines={1}
              variant="body2-regular"
            >
              {line}
            </ZorviTypography>
          ))}
          {member && hasQuestions && percentage < 100 && (
            <ZorviTypography
              allowFontScaling={false}
              color={NewPalette.secondary.base}
              variant="body2-regular"
            >
              {t('members:profileComplete', {percentage})}
            </ZorviTypography>
          )}
        </View>
      </FadingPressable>
    </ZorviCard>
  )
}

/** Loads the group's questions and the user's answers, which count towards a complete profile. */
const useLoadOwnAnswers = (userId: string) => {
  const dispatch = useAppDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  useEffect(() => {
    if (!communityId) return
    dispatch(UserSettingsFirebase.AttachListenerForMemberFieldSpecs(communityId))
    dispatch(MembersFirebase.LoadMemberFieldResponsesForCommunity(communityId, userId))
  }, [communityId, dispatch, userId])
}

const styles = StyleSheet.create({
  card: {marginHorizontal: StyleConstants.SPACING},
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  texts: {flex: 1},
})
