import Heart from 'lucide-react-native/icons/heart'
import Plus from 'lucide-react-native/icons/plus'
import Search from 'lucide-react-native/icons/search'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectActiveUserCommunityIds,
  selectProspectiveCommunityIds,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  selectActiveCommunityId,
  selectActiveDiscoveryGroup,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {sortByName} from '@/translations/nameOrder'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {SquircleListItem} from '@/ui/cards/SquircleListItem'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {CommunityTab, UnknownCommunityTab} from './CommunityTab'

type CommunitySwitcherProps = {
  isCollapsed?: boolean
  isDiscoverGroupsActive: boolean
  isGroupActive: boolean
  isReferGroupActive: boolean
  onChangeGroup: (communityId: string) => void
  onItemPress: () => void
}

const context = 'sideNav'

/** The user's groups, and buttons to find, refer and create groups. */
export function CommunitySwitcher({
  isCollapsed = false,
  isDiscoverGroupsActive,
  isGroupActive,
  isReferGroupActive,
  onChangeGroup,
  onItemPress,
}: CommunitySwitcherProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const activeId = useSelector(selectActiveCommunityId)
  const browsedGroup = useSelector(selectActiveDiscoveryGroup)
  const {communityLastActivity = {}, newDiscoveryGroups = 0} = useSelector(selectInAppBadges)
  const profiles = useSelector(selectAllCommunityProfiles)
  const nameOf = (communityId: string) => profiles[communityId]?.communityName
  const joinedIds = sortByName(useSelector(selectActiveUserCommunityIds), nameOf)
  const areGroupsKnown = useSelector(selectUserSettingsFetched)
  const prospectiveIds = sortByName(useSelector(selectProspectiveCommunityIds), nameOf)

  const renderTabs = (
    bucket: 'joined' | 'prospective',
    communityIds: string[],
    selectedId: string | undefined,
    onPress: (communityId: string) => void,
  ) =>
    communityIds.map(communityId => (
      <CommunityTab
        bucket={bucket}
        communityId={communityId}
        communityProfile={profiles[communityId] ?? null}
        isSelected={communityId === selectedId}
        key={communityId}
        onPress={() => onPress(communityId)}
        showBadge={!!communityLastActivity[communityId]}
      />
    ))

  const openJoinedGroup = (communityId: string) => {
    onChangeGroup(communityId)
    onItemPress()
    setTimeout(() => logger.logEvent(AnalyticsEvent.COMMUNITY_SWITCHED, {context}), 1000)
  }

  const openProspectiveGroup = (communityId: string) => {
    setTimeout(() => logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {context}), 100)
    onItemPress()
    navigation.goToDeepLink(ZorviLinks.GroupPage(communityId), {
      onOpen: () => dispatch(ActiveCommunityChanged('')),
    })
  }

  const createGroup = () => {
    onItemPress()
    logger.logEvent(AnalyticsEvent.Drawer_CreateGroup)
    navigation.goToNewGroupFlow(context, logger)
  }

  const entry = (isActive: boolean) => ({
    color: isActive ? NewPalette.fg : NewPalette.grey[500],
    iconBackgroundColor: 'transparent',
    iconSize: 18,
    labelStyle: {color: isActive ? NewPalette.fg : NewPalette.grey[500]},
    size: 17,
    style: [styles.entry, isActive && styles.activeEntry],
  })

  return (
    <View style={styles.list}>
      <SquircleListItem
        {...entry(isDiscoverGroupsActive)}
        Icon={Search}
        Right={
          newDiscoveryGroups > 0 && (
            <GreenBadge size="small" value={newDiscoveryGroups > 99 ? '99+' : newDiscoveryGroups} />
          )
        }
        label={t('groupDiscovery:discoverGroups')}
        onPress={() => {
          onItemPress()
          logger.logEvent(AnalyticsEvent.DRAWER_DISCOVER_COMMUNITIES)
          navigation.goToMarketplaceBrowse()
        }}
        testID="discover-groups-button"
      />
      <SquircleListItem
        {...entry(isReferGroupActive)}
        Icon={Heart}
        label={t('referrals:referGroup')}
        onPress={() => {
          onItemPress()
          logger.logEvent(AnalyticsEvent.Drawer_ReferZorvi)
          navigation.goToReferZorvi()
        }}
      />
      <SquircleListItem
        {...entry(false)}
        Icon={Plus}
        color={NewPalette.secondary.base}
        label={t('newGroup:createGroup')}
        labelStyle={{color: NewPalette.secondary.base}}
        onPress={createGroup}
      />
      {/*
         Same action as the button above, for touch only: hidden from screen readers and the
         keyboard.
      */}
      <FadingPressable accessible={false} onPress={createGroup} style={styles.hint} tabIndex={-1}>
        <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
          {t('groupDiscovery:freeToUse')}
        </ZorviTypography>
      </FadingPressable>
      <HorizontalSeparator />
      <ZorviTypography role="heading" style={styles.heading} variant="body1-semibold">
        {t('groupDiscovery:myGroups')}
      </ZorviTypography>
      {renderTabs('joined', joinedIds, isGroupActive ? activeId : undefined, openJoinedGroup)}
      {joinedIds.length === 0 &&
        (areGroupsKnown ? (
          <ZorviTypography color={NewPalette.grey[500]} style={styles.note} variant="body2-regular">
            {t('groupDiscovery:haveNotJoined')}
          </ZorviTypography>
        ) : (
          <UnknownCommunityTab />
        ))}
      <Spacer />
      {!isCollapsed && prospectiveIds.length > 0 && (
        <>
          <ZorviTypography role="heading" style={styles.heading} variant="body1-semibold">
            {t('groupDiscovery:pendingGroups')}
          </ZorviTypography>
          {renderTabs(
            'prospective',
            prospectiveIds,
            browsedGroup?.communityId,
            openProspectiveGroup,
          )}
          <Spacer />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  activeEntry: {backgroundColor: NewPalette.grey[100], borderRadius: StyleConstants.ROUNDNESS},
  entry: {paddingHorizontal: StyleConstants.SPACING / 2},
  heading: {margin: StyleConstants.SPACING / 2},
  hint: {marginBottom: StyleConstants.SPACING, marginLeft: 33},
  list: {padding: StyleConstants.SPACING / 2},
  note: {marginHorizontal: StyleConstants.SPACING / 2},
})
