import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {useContext, useMemo, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectHasCommunityMembers,
  selectHasMemberMetrics,
} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {selectActiveCommunityMembers} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ZorviContextualMenuSelector} from '@/ui/choices/ZorviContextualMenuSelector'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MemberListItem} from '../rows/MemberListItem'
import {MemberRowSkeletons} from '../rows/MemberRowSkeletons'
import {LeaderBoardZeroState} from './LeaderBoardZeroState'
import {type LeaderboardMode, rankMembers} from './ranking'

/** All members who attended events, most events first. */
export function LeaderBoard() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  const members = useSelector(selectActiveCommunityMembers)
  const isLoaded = useSelector(
    (state: RootState) =>
      selectHasCommunityMembers(state, communityId) && selectHasMemberMetrics(state, communityId),
  )
  const {bottom} = useSafeAreaInsets()
  const [mode, setMode] = useState<LeaderboardMode>('month')
  const ranking = useMemo(() => rankMembers(members, mode), [members, mode])

  const openProfile = (userId: string) => {
    logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'leaderboard'})
    navigation.goToUserProfile({contextCommunityId: communityId, userId})
  }
  return (
    <View style={styles.board}>
      <MobileHeader left={<BackButton />} title={t('members:eventsLeaderboardTitle')} />
      <FlatList
        ListEmptyComponent={
          isLoaded ? <LeaderBoardZeroState flexDirection="column" /> : <MemberRowSkeletons />
        }
        ListHeaderComponent={<ModeChooser mode={mode} onChange={setMode} />}
        contentContainerStyle={[styles.content, {paddingBottom: StyleConstants.SPACING + bottom}]}
        data={ranking}
        keyExtractor={({id}) => id}
        renderItem={({item}) => (
          <MemberListItem
            RightComponent={
              <View style={styles.score}>
                <ZorviTypography color={NewPalette.primary.base} variant="title2-semibold">
                  {item.score}
                </ZorviTypography>
                <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
                  {t('screenTitles:events')}
                </ZorviTypography>
              </View>
            }
            avatarSize={45}
            communityMember={item}
            memberBucket="attendanceLeaderboard"
            nameVariant="body1-regular"
            onPress={openProfile}
            showBadges
            showSubText={false}
            userId={item.id}
          />
        )}
      />
    </View>
  )
}

type ModeChooserProps = {mode: LeaderboardMode; onChange: (mode: LeaderboardMode) => void}

function ModeChooser({mode, onChange}: ModeChooserProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [isOpen, open, close] = useZorviDialogState()
  const items = {month: {title: t('members:thisMonth')}, all: {title: t('members:allTime')}}
  const press = () => {
    logger.logEvent(AnalyticsEvent.CheckInLeaderboard_Switcher, {mode})
    Keyboard.dismiss()
    open()
  }
  return (
    <>
      <FadingPressable onPress={press} role="button" style={styles.mode}>
        <ZorviTypography variant="body1-medium">{items[mode].title}</ZorviTypography>
        <ChevronDown color={NewPalette.fg} size={16} />
      </FadingPressable>
      <ZorviContextualMenuSelector
        items={items}
        onChange={onChange}
        onDismiss={close}
        title={t('members:leaderboardView')}
        value={mode}
        visible={isOpen}
      />
    </>
  )
}

const styles = StyleSheet.create({
  board: {
    alignSelf: 'center',
    flex: 1,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    width: '100%',
  },
  content: {gap: 4},
  mode: {...ViewStyles.Row, alignSelf: 'flex-end', gap: 4, padding: StyleConstants.SPACING},
  score: {alignItems: 'center'},
})
