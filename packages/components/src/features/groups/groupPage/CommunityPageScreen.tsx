import {useRoute} from '@react-navigation/native'
import {useQuery, useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectAllCommunityProfiles,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {GroupInviteLinkOpened, GroupPageLeft, GroupPageVisited} from '@/model/groups/groupsActions'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {useGroupMembership} from '@/model/groups/join/useGroupMembership'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {BackButton} from '@/ui/layout/header/BackButton'
import {useIsCoverScrolledAway} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useLightStatusBar} from '@/ui/layout/header/statusBar'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {GroupNotFound} from './GroupNotFound'
import {GroupPage} from './GroupPage'
import {headerBackdrop} from './headerBackdrop'
import {useShareCommunity} from './useShareCommunity'

/** True once the back end has confirmed that the group doesn't exist, not while the request is pending. */
const useIsGroupMissing = (communityId: string, isKnown: boolean) => {
  const {data} = useQuery({
    enabled: communityId !== '' && !isKnown,
    queryFn: () => CommunityProfilesFirebase.Fetch(communityId),
    queryKey: ['communityProfile', communityId],
  })
  return data === null
}

/** The screen of a group's public page. */
export function CommunityPageScreen() {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {params} = useRoute<RouteOf<'GroupPageScreen'>>()
  const {discoveryCommunityId: communityId, invite: isInvited = false} = params
  useLightStatusBar(!useIsCoverScrolledAway())
  const membership = useGroupMembership(communityId)
  const profile = useSelector(
    (state: RootState) => selectAllCommunityProfiles(state)[communityId] ?? null,
  )
  const isMissing = useIsGroupMissing(communityId, profile !== null)
  const isLead = useSelector(
    (state: RootState) =>
      selectCommunityMembersForCommunityId(state, communityId)[selectActiveUserId(state)]?.isLead ??
      false,
  )

  useEffect(() => {
    if (communityId && isInvited) dispatch(GroupInviteLinkOpened({communityId}))
  }, [communityId, dispatch, isInvited])

  useEffect(() => {
    if (!communityId) return undefined
    dispatch(GroupPageVisited(communityId))
    dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
    return () => void dispatch(GroupPageLeft())
  }, [communityId, dispatch, queryClient])

  useEffect(() => {
    if (membership !== GroupMembership.INTERESTED) return undefined
    const {REQUESTED_TO_JOIN_COMMUNITY} = NotificationPermissionsPrompt
    const timer = setTimeout(
      () =>
        dispatch(NotificationsService.requestPermissionsWithPrompt(REQUESTED_TO_JOIN_COMMUNITY)),
      1000,
    )
    return () => clearTimeout(timer)
  }, [dispatch, membership])

  return (
    <PaywallVisibilityContextProvider>
      <View style={styles.screen}>
        <MobileHeader
          left={<BackButton backgroundColor={headerBackdrop} color={NewPalette.white} size={32} />}
          right={<HeaderButtons communityId={communityId} isLead={isLead} profile={profile} />}
          transparent
        />
        {!!profile?.communityId && (
          <GroupPage communityProfile={profile} groupMembership={membership} />
        )}
        {!profile?.communityId && (isMissing ? <GroupNotFound /> : <LoadingScreen />)}
      </View>
    </PaywallVisibilityContextProvider>
  )
}

type HeaderButtonsProps = {
  communityId: string
  isLead: boolean
  profile: CommunityProfileRecord | null
}

function HeaderButtons({communityId, isLead, profile}: HeaderButtonsProps) {
  const navigation = useZorviNavigation()
  const shareCommunity = useShareCommunity(communityId, profile)
  const {t} = useTranslation()
  const iconProps = {backgroundColor: headerBackdrop, iconColor: NewPalette.white, size: 32}
  return (
    <View style={styles.buttons}>
      {profile && !profile.isPrivate && (
        <ZorviIconButton
          {...iconProps}
          accessibilityLabel={t('shared:share')}
          icon="share"
          onPress={shareCommunity}
        />
      )}
      {isLead && (
        <ZorviIconButton
          {...iconProps}
          accessibilityLabel={t('shared:edit')}
          icon="pencil"
          onPress={() => navigation.goToGroupAdmin_GroupAppearance(communityId)}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {...ViewStyles.Row, gap: 8},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
