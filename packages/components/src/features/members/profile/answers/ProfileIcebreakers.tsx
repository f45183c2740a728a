/*
 * Shows a group's icebreaker questions on a member's profile, or invites a leader to set up the
 * first ones. The questions and the member's answers come from the store, and MemberField then
 * looks up and draws each answer. Which of the two views appears depends first on whether the
 * group has any questions.
 */
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  type IcebreakersRootState,
  makeCommunityIcebreakerSpecSelector,
  selectOneMemberIcebreakerResponses,
} from '@/model/members/icebreakerSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {UserProfileLabel} from '../UserProfileLabel'
import {MemberField} from './MemberField'
import {useCloseModalsAndOpen} from './useCloseModalsAndOpen'

type ProfileIcebreakersProps = {
  /** The user is a leader and may set up the group's first questions. */
  canCreateQuestions: boolean
  communityId: string
  isSelf: boolean
  memberId: string
}

/** The group's icebreaker questions with this member's answers. */
export function ProfileIcebreakers({
  canCreateQuestions,
  communityId,
  isSelf,
  memberId,
}: ProfileIcebreakersProps) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  // React calls the factory once and keeps the selector it returns. Each mounted component thus
  // has its own selector, and profiles of different groups don't share one.
  const [selectSpecs] = useState(makeCommunityIcebreakerSpecSelector)
  const allMemberFields = useSelector((state: IcebreakersRootState) =>
    selectSpecs(state, communityId),
  )
  const answers = useSelector((state: IcebreakersRootState) =>
    selectOneMemberIcebreakerResponses(state, communityId, memberId),
  )
  // Used only to decide on the whole section. MemberField reads the single answers itself.
  const hasAnswers = Object.keys(answers).length > 0
  const closeModalsAndOpen = useCloseModalsAndOpen()
  // Opens the member's profile settings for this group, and serves every unanswered question in
  // the list.
  const editAnswers = () =>
    closeModalsAndOpen(ZorviLinks.MyAccount_GroupSettings_Profile(communityId))

  const label = <UserProfileLabel label={t('adminSettings:icebreakers')} />
  if (allMemberFields.length > 0) {
    // Without this check, other viewers would see a lone heading, since MemberField hides each
    // unanswered question from them. With one answer out of three, they see the heading and that
    // one question.
    if (!hasAnswers && !isSelf) return null
    return (
      <View style={styles.fields}>
        {label}
        {allMemberFields.map(spec => (
          <MemberField
            fieldSpec={{...spec, communityId}}
            key={spec.fieldId}
            memberId={memberId}
            onEditProfile={editAnswers}
          />
        ))}
      </View>
    )
  }
  // Reached only when the group has no questions. Viewers who can't create them see nothing, not
  // even the heading.
  if (!canCreateQuestions) return null
  return (
    <View>
      {label}
      <ZorviTypography
        color={NewPalette.secondary.base}
        onPress={() => navigation.goToGroupAdmin_MemberProfiles()}
        role="link"
      >
        {t('adminSettings:icebreakersGetStarted')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({fields: {gap: StyleConstants.SPACING}})
