import {useQueryClient} from '@tanstack/react-query'
import BellOff from 'lucide-react-native/icons/bell-off'
import Pencil from 'lucide-react-native/icons/pencil'
import Plus from 'lucide-react-native/icons/plus'
import Settings from 'lucide-react-native/icons/settings'
import {use, useEffect, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {GroupListItem} from '@/features/members/profile/GroupListItem'
import {UserProfilePhotos} from '@/features/members/profile/photos/UserProfilePhotos'
import {ProfileLink} from '@/features/members/profile/ProfileLink'
import {UserProfileLabel} from '@/features/members/profile/UserProfileLabel'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserProfile} from '@/model/auth/profiles/userProfilesSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserGroupSettings,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectAllCommunityProfiles} from '@/model/groups/communitiesSelectors'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {isGroupSwitchedOn} from '@/model/notifications/notificationSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {SquircleListItem} from '@/ui/cards/SquircleListItem'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {useHasFirstFrame} from '@/ui/layout/useHasFirstFrame'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonSquircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {TestId} from '@/ui/testIds/TestId'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {splitGroups} from './myGroups'

const useMyGroups = () => {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const profiles = useSelector(selectAllCommunityProfiles)
  const shownGroups = useSelector(selectActiveUserProfile)?.groups
  useEffect(() => {
    for (const id of communityIds) {
      dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(id, client))
    }
  }, [client, communityIds, dispatch])
  const isFetched = useSelector(selectUserSettingsFetched)
  const groups = useMemo(
    () => splitGroups(communityIds, profiles, shownGroups ?? {}),
    [communityIds, profiles, shownGroups],
  )
  // Deleted groups never load, so the list is shown as soon as one group has loaded.
  const hasLoaded =
    communityIds.length === 0 ? isFetched : groups.shown.length + groups.hidden.length > 0
  return {...groups, hasLoaded}
}

export function MyProfileView() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {bottom} = useSafeAreaInsets()
  const {matchXs} = use(ContentDimensionsContext)
  const profile = useSelector(selectActiveUserProfile)
  const groups = useMyGroups()
  const {t} = useTranslation()
  const {bio = '', fullName = '', goals = '', profileLink = ''} = profile ?? {}
  return (
    <View style={{paddingBottom: bottom}}>
      <View style={[styles.photos, !matchXs && styles.rounded]}>
        <UserProfilePhotos userProfile={profile ?? null} />
      </View>
      <View style={styles.column}>
        <View style={styles.nameRow}>
          <ZorviTypography
            numberOfLines={1}
            role="heading"
            style={styles.name}
            variant="title1-bold"
          >
            {fullName}
          </ZorviTypography>
          <NewZorviButton
            IconLeft={Pencil}
            label={t('shared:edit')}
            mode="outlined"
            onPress={() => {
              logger.logEvent(AnalyticsEvent.Account_ProfileEdit)
              navigation.goToDeepLink(ZorviLinks.MyAccount_ProfileEdit())
            }}
            size="small"
            testID={TestId.UserProfile_Edit}
          />
        </View>
        <ProfileText label={t('userProfile:aboutMe')} text={bio} />
        {profileLink !== '' && <ProfileLink profileLink={profileLink} />}
        <ProfileText label={t('userProfile:interests')} text={goals} />
        {groups.hasLoaded ? (
          <>
            <UserProfileLabel label={t('userProfile:myGroups')} />
            <Groups groups={groups.shown} />
            <UserProfileLabel label={t('userProfile:myPrivateGroups')} />
            <Groups groups={groups.hidden} />
          </>
        ) : (
          <Spinner />
        )}
      </View>
    </View>
  )
}

function ProfileText({label, text}: {label: string; text: string}) {
  if (!text) return null
  return (
    <View>
      <UserProfileLabel label={label} />
      <ZorviHyperlink>
        <ExpandableText numberOfLines={3}>{text}</ExpandableText>
      </ZorviHyperlink>
    </View>
  )
}

const logDelay = 1000
const maxSkeletonRows = 6

type GroupsProps = {groups: readonly CommunityProfileRecord[]}

/** Renders skeletons in the first frame, so that the screen opens without delay. */
const Groups = ({groups}: GroupsProps) =>
  useHasFirstFrame() ? (
    <GroupList groups={groups} />
  ) : (
    <GroupListSkeleton rows={groups.length + 1} />
  )

const GroupListSkeleton = ({rows}: {rows: number}) => (
  <View>
    {Array.from({length: Math.min(rows, maxSkeletonRows)}, (_, row) => (
      <View key={row} style={styles.outline}>
        <SkeletonSquircle />
        <SkeletonText width="50%" />
      </View>
    ))}
  </View>
)

function GroupList({groups}: GroupsProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View>
      {groups.map(group => (
        <GroupListItem
          Right={<GroupActions communityId={group.communityId ?? ''} name={group.communityName} />}
          communityProfile={group}
          key={group.communityId}
          onPress={communityId => {
            navigation.goToGroupPage(communityId, {push: true})
            // Logs later, so that the page opens without delay.
            setTimeout(
              () =>
                logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {context: 'userProfile'}),
              logDelay,
            )
          }}
        />
      ))}
      <SquircleListItem
        Icon={Plus}
        label={t('newGroup:createGroup')}
        onPress={() => navigation.goToNewGroupFlow('myProfile', logger)}
        testID={TestId.UserProfile_AddGroup}
      />
    </View>
  )
}

function GroupActions({communityId, name = ''}: {communityId: string; name?: string}) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const settings = useSelector(selectActiveUserGroupSettings)[communityId]?.notificationSettings
  return (
    <View style={styles.tools}>
      {!isGroupSwitchedOn(settings) && (
        <View accessibilityLabel={t('chats:notificationsDisabled')} accessible role="img">
          <BellOff color={NewPalette.grey[500]} size={18} />
        </View>
      )}
      <SimpleIconButton
        Icon={Settings}
        accessibilityLabel={`${t('groupSettings:groupSettings')}: ${name}`}
        onPress={() => navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings(communityId))}
        size={18}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  column: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING, paddingTop: 24},
  name: {flex: 1},
  nameRow: {alignItems: 'center', flexDirection: 'row', gap: StyleConstants.SPACING},
  outline: {alignItems: 'center', flexDirection: 'row', gap: 8, paddingVertical: 8},
  photos: {backgroundColor: NewPalette.grey[100], overflow: 'hidden'},
  rounded: {borderRadius: StyleConstants.ROUNDNESS},
  tools: {alignItems: 'center', flexDirection: 'row', gap: StyleConstants.SPACING, marginLeft: 8},
})
