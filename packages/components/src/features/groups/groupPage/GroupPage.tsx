import {useEffect, useEffectEvent, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import defaultGroup from '@/assets/defaultGroup.jpg'
import {DefaultPictures} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {HorizontalMembersList} from '@/features/members/rows/HorizontalMembersList'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityImpression} from '@/model/analytics/counters'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useGroupPageQuery} from '@/model/groups/useGroupPageQuery'
import {useMyContactsByGroupQuery} from '@/model/invites/contacts/useMyContactsByGroupQuery'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviTagline} from '@/ui/branding/ZorviTagline'
import {Squircle} from '@/ui/cards/Squircle'
import {Cover, useCoverScroll} from '@/ui/layout/header/CoverFrame'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useMaxImageHeight} from '@/ui/media/useMaxImageHeight'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {TestId} from '@/ui/testIds/TestId'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PersonalInvitePreview} from '@/features/joining/invitation/PersonalInvitePreview'
import {RedirectToPersonalInvite} from '@/features/joining/invitation/RedirectToPersonalInvite'
import {JoinNowButton} from '@/features/joining/join/JoinNowButton'
import {GroupPageEvents} from './GroupPageEvents'
import {SectionLabel} from './SectionLabel'

type GroupPageProps = {
  communityProfile?: CommunityProfileRecord | null
  groupMembership: GroupMembership
  invite?: PersonalInvite
}

const {SPACING} = StyleConstants
const maxWidth = StyleConstants.COLUMN
const maxLeaders = 12
const minShownMemberCount = 10

/** A group's public page, with the join button at the bottom. Callers add the header. */
export function GroupPage({
  communityProfile,
  groupMembership,
  invite: shownInvite,
}: GroupPageProps) {
  const dispatch = useAppDispatch()
  const continueWhenFocused = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {bottom: inset} = useSafeAreaInsets()
  const userId = useSelector(selectActiveUserId)
  const [barHeight, setBarHeight] = useState(1)
  const [hasPaid, setHasPaid] = useState(false)
  // Users who have closed their invitation can still answer it here. Its link leads to this page, so declining
  // opens Home instead.
  const [closedInvite, setClosedInvite] = useState<PersonalInvite>()
  const invite = shownInvite ?? (closedInvite && {...closedInvite, deeplink: ''})
  const coverScroll = useCoverScroll()
  const communityId = communityProfile?.communityId ?? ''
  const hasLoadedEvents = !useGroupPageQuery(communityId).isLoading
  const isMember = groupMembership === GroupMembership.MEMBER

  useEffect(() => {
    void dispatch(IncrementCommunityImpression(communityId, AnalyticsEvent.GroupPage_Viewed))
  }, [communityId, dispatch])

  useEffect(() => {
    dispatch(MembersFirebase.AttachActiveCommunityMemberListener(communityId, userId))
  }, [communityId, dispatch, userId])

  const openGroup = useEffectEvent(() =>
    continueWhenFocused(() => navigation.goToGroup_Members(communityId)),
  )
  useEffect(() => {
    if (!hasPaid || !isMember) return
    // Not cleared on unmount: paying closes GroupPaywallScreen, which may contain this page.
    setTimeout(() => openGroup(), ANIMATIONS_DISABLED ? 0 : 2000)
  }, [ANIMATIONS_DISABLED, hasPaid, isMember])

  if (!communityProfile || !communityId) return <LoadingScreen />
  return (
    <View style={styles.screen}>
      {!shownInvite && (
        <RedirectToPersonalInvite communityId={communityId} onOpenedBefore={setClosedInvite} />
      )}
      <ScrollView {...coverScroll} contentContainerStyle={styles.column}>
        <GroupDetails invite={invite} profile={communityProfile} />
        {hasLoadedEvents && <ZorviTagline context={invite ? 'group-invite' : 'group-page'} />}
        <View style={{height: barHeight + inset}} />
      </ScrollView>
      <StickyBottomView
        buttonContainerStyle={styles.bar}
        onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}
      >
        <View style={styles.barContent}>
          <JoinNowButton
            communityProfile={communityProfile}
            invite={invite}
            membership={groupMembership}
          />
        </View>
      </StickyBottomView>
      <PaywallContextualMenu
        communityId={communityId}
        inviteId={invite?.inviteId}
        onComplete={() => setHasPaid(true)}
      />
    </View>
  )
}

function GroupDetails(props: {invite?: PersonalInvite; profile: CommunityProfileRecord}) {
  const {invite, profile} = props
  const {ambassadorUserIds = {}, communityId = '', description = '', requirements = ''} = profile
  const {t} = useTranslation()
  const contacts = useMyContactsByGroupQuery({communityId, enabled: true}).data?.users ?? []
  const leaderIds = Object.keys(ambassadorUserIds).slice(0, maxLeaders)
  const memberCount = profile.metrics?.countActiveMembers ?? 0
  // The events section disappears if there are none, so the sections below appear after it has loaded.
  const hasLoadedEvents = !useGroupPageQuery(communityId).isLoading

  return (
    <View style={styles.sections}>
      <Cover>
        <ZorviImage
          aspectRatio={1}
          source={defaultGroup}
          style={[styles.hero, useMaxImageHeight()]}
          uri={profile.heroImageUrl || DefaultPictures.group}
        />
      </Cover>
      <View style={styles.texts}>
        <Title profile={profile} />
        <PersonalInvitePreview invite={invite} />
        {memberCount >= minShownMemberCount && (
          <ZorviTypography color={NewPalette.grey[950]} variant="body1-medium">
            {t('groupDiscovery:activeMember', {count: memberCount})}
          </ZorviTypography>
        )}
      </View>
      {contacts.length > 0 && (
        <HorizontalMembersList
          bucketName="contacts"
          communityId={communityId}
          compact
          fetchUserProfile
          label={t('members:myContacts')}
          loggingContext="groupPage"
          userIds={contacts.map(({userId}) => userId)}
        />
      )}
      {description !== '' && (
        <View style={styles.texts}>
          <ExpandableText numberOfLines={3}>{description.trim()}</ExpandableText>
        </View>
      )}
      <GroupPageEvents communityId={communityId} />
      {hasLoadedEvents && requirements !== '' && (
        <View>
          <SectionLabel>{t('groupDiscovery:memberRequirements')}</SectionLabel>
          <View style={styles.texts}>
            <ExpandableText numberOfLines={3}>{requirements.trim()}</ExpandableText>
          </View>
        </View>
      )}
      {hasLoadedEvents && leaderIds.length > 0 && (
        <HorizontalMembersList
          bucketName="groupRep"
          communityId={communityId}
          compact
          fetchUserProfile
          label={t('groupDiscovery:leaders')}
          loggingContext="groupPage"
          userIds={leaderIds}
        />
      )}
    </View>
  )
}

function Title({profile}: {profile: CommunityProfileRecord}) {
  const {t} = useTranslation()
  const {communityId, communityName, iconUrl, locationName} = profile
  return (
    <View style={styles.title} testID={`${TestId.GroupPage_Title}-${communityId}`}>
      {iconUrl ? <Squircle imageUri={iconUrl} size={48} /> : null}
      <View style={styles.names}>
        <ZorviTypography role="heading" style={TextStyles.h6}>
          {communityName || `${t('shared:loading')}...`}
        </ZorviTypography>
        {locationName ? (
          <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
            {locationName}
          </ZorviTypography>
        ) : null}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {maxWidth},
  barContent: {padding: SPACING},
  column: {alignSelf: 'center', gap: 2 * SPACING, maxWidth, width: '100%'},
  hero: {aspectRatio: 1, width: '100%'},
  names: {flex: 1},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  sections: {gap: SPACING},
  texts: {gap: SPACING, paddingHorizontal: SPACING},
  title: {...ViewStyles.Row, gap: SPACING},
})
