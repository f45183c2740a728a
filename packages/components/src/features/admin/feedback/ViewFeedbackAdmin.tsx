import BadgeCheck from 'lucide-react-native/icons/badge-check'
import {useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {FeedbackDisplayCard} from '@/features/content/feedback/FeedbackDisplayCard'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useCommunityFeedbackQuery} from '@/model/content/feedback/FeedbackFirebase'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {useTranslation} from '@/translations/useTranslation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {listFeedback} from './listFeedback'

/** Lists the feedback of members about the group and its events. */
export function ViewFeedbackAdmin() {
  const communityId = useSelector(selectActiveCommunityId)
  const userId = useSelector(selectActiveUserId)
  const {bottom} = useSafeAreaInsets()
  const {data, isError, isPending, refetch} = useCommunityFeedbackQuery(communityId)
  const feedback = useMemo(() => listFeedback(data, communityId), [communityId, data])
  useMembersListener(communityId)

  if (isPending) return <LoadingScreen />
  if (isError && !data) return <RetryNote onRetry={refetch} />
  if (feedback.length === 0) return <NoFeedback />
  return (
    <FlatList
      contentContainerStyle={[styles.list, {paddingBottom: StyleConstants.SPACING + bottom}]}
      data={feedback}
      keyExtractor={({key}) => key}
      renderItem={({item}) => (
        <FeedbackDisplayCard feedbackSubmission={item} isOwnFeedback={item.userId === userId} />
      )}
      showsVerticalScrollIndicator={false}
      testID={TestId.GroupSettings_FeedbackView}
    />
  )
}

function NoFeedback() {
  const {t} = useTranslation()
  return (
    <View style={styles.empty} testID={TestId.GroupSettings_FeedbackView}>
      <BadgeCheck color={NewPalette.grey[500]} size={48} />
      <ZorviTypography align="center" color={NewPalette.grey[950]}>
        {t('adminSettings:viewFeedbackEmptyMessage')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  empty: {
    alignItems: 'center',
    alignSelf: 'center',
    flex: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    maxWidth: 360,
    padding: 2 * StyleConstants.SPACING,
  },
  list: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
})
