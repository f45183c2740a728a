/*
 * Builds the body of the group tab from the group in CommunityContext and the user's state in the
 * store. Until the profile is there, it shows a skeleton. Then the header appears, and the
 * remaining sections are mounted together once the permissions, the admin's checklist and the
 * event total are known. The milestone dialog can be opened by the referrer or by the tip, which
 * both use the same hook. InviteRow keeps its own state for the invite menu and the message after
 * copying.
 */
import Check from 'lucide-react-native/icons/check'
import PartyPopper from 'lucide-react-native/icons/party-popper'
import Share from 'lucide-react-native/icons/share'
import Sparkles from 'lucide-react-native/icons/sparkles'
import {use, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Benefits} from '@/features/content/benefits/Benefits'
import {Documents} from '@/features/content/pages/Documents'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {SupportingMembershipsCard} from '@/features/payments/promotion/SupportingMembershipsCard'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {isSettled} from '@/model/data/calls/queryStatus'
import {
  useCheckInMilestoneAlertVisibility,
  useHighestCheckInMilestone,
} from '@/model/events/milestones/checkInMilestones'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {groupLink} from '@/model/groups/groupLink'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useFetchCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {selectActiveUserIsAdminInActiveCommunity} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {SkeletonSections} from '@/ui/skeletons/SkeletonSections'
import {TestId} from '@/ui/testIds/TestId'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {AlbumSection} from './AlbumSection'
import {CheckInCountView} from './CheckInCountView'
import {CheckInMilestoneView} from './CheckInMilestoneView'
import {CommunityChecklist} from './CommunityChecklist'
import {CopyableLink} from './CopyableLink'
import {GroupSettingsHeader} from './GroupSettingsHeader'
import {useEventTotal} from './useEventTotal'

type GroupSettingsProps = {
  /**
   * Whether the tab is in view now. It delays the milestone dialog, and lets the checklist notice
   * that the user has come back.
   */
  focused: boolean
  /** "CheckInMilestone" opens the milestone dialog. */
  referrer?: string
}

export function GroupSettings(props: GroupSettingsProps) {
  // The content is a component of its own because hooks can't read a provider that their own
  // component renders.
  return (
    <PaywallVisibilityContextProvider>
      <GroupSettingsInternal {...props} />
    </PaywallVisibilityContextProvider>
  )
}

function GroupSettingsInternal({focused, referrer}: GroupSettingsProps) {
  const {communityId, communityProfile} = use(CommunityContext)
  // Undefined means not known yet, while 0 is a real total. The checks below therefore compare
  // with undefined, as a plain truth test would hide the milestones from a member without
  // check-ins.
  const eventTotal = useEventTotal()
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  const hasLoadedTop = useHasLoadedTop(communityId, isAdmin)
  // The app's staff can open groups without being a member.
  const hasLoadedMember = useSelector(selectIsZorviAdmin) || eventTotal !== undefined
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const [, showMilestone] = useCheckInMilestoneAlertVisibility()
  // Reads the same query as useHasLoadedTop, so both work from one cache entry.
  useGroupVersionCheck('groupTab', useCommunityStateQuery({communityId}).data)

  useEffect(() => {
    // Waits for focus, so that the dialog does not open over another screen while this tab is in
    // the background.
    if (focused && referrer === 'CheckInMilestone') showMilestone()
  }, [focused, referrer, showMilestone])

  // From here on the profile is set, so the code below can read its fields without further checks.
  if (!communityProfile) return <SkeletonSections />
  // The header and the search field need just the profile, so they don't wait for the two flags.
  // Staff who are not members may have no event total even after loading, which is why the
  // milestone views check it again and are left out on their own.
  return (
    <View style={styles.page}>
      <GroupSettingsHeader />
      {communityProfile.hasGroupSearch && (
        <View style={styles.search}>
          <NewZorviTextInput
            LeftIcon={Sparkles}
            onPress={() => navigation.goToGroupSearch(communityId)}
            placeholder={t('groupSettings:askColeader')}
            presentationOnly
          />
        </View>
      )}
      {hasLoadedTop && hasLoadedMember ? (
        <>
          <InviteRow />
          {isAdmin && <CommunityChecklist focused={focused} />}
          <View style={styles.padded}>
            <SupportingMembershipsCard communityId={communityId} context="groupSettings" />
          </View>
          <Spacer />
          {eventTotal !== undefined && <CheckInMilestoneView total={eventTotal} />}
          <View style={styles.milestones}>
            {eventTotal !== undefined && <CheckInCountView total={eventTotal} />}
            <MilestoneTip />
          </View>
          <View style={styles.content}>
            <AlbumSection />
            <Benefits />
            <Documents />
          </View>
        </>
      ) : (
        <SkeletonSections />
      )}
    </View>
  )
}

/**
 * The sections at the top depend on the user's permissions and checklist. If they appeared later, they
 * would move buttons that the user is about to press.
 */
const useHasLoadedTop = (communityId: string, isAdmin: boolean) => {
  // The permissions come with this query. InviteRow uses them to choose between its buttons and an
  // empty space.
  const state = useCommunityStateQuery({communityId})
  // A hook can't be called conditionally, so this runs for everyone, but it gets the group's id
  // just for admins.
  const checklist = useFetchCommunityChecklist({communityId: isAdmin ? communityId : ''})
  // Others don't see the checklist and so don't wait for it. For an admin, a settled state with a
  // pending checklist still gives false, which keeps the skeleton in place.
  return isSettled(state) && (!isAdmin || isSettled(checklist))
}

/** The invite button and the group's short link, for members who may invite. */
function InviteRow() {
  const {communityId, communityProfile} = use(CommunityContext)
  const canInvite = useHasRolePermission({communityId, permission: 'invitesCreate'})
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isCopied, setIsCopied] = useState(false)
  const [isInviting, setIsInviting] = useState(false)
  // A missing profile and a missing short link are treated alike: the link is left out, and the
  // invite button stays.
  const vanityUrl = communityProfile?.vanityUrl ?? ''
  // Keeps some space between the header and the next section when there is no row to show.
  if (!canInvite) return <Spacer />

  // CopyableLink calls this after a successful copy, so a failed one is neither logged nor
  // confirmed.
  const confirmCopy = () => {
    logger.logEvent(AnalyticsEvent.VanityUrl_Copied, {context: 'groupTab'})
    setIsCopied(true)
  }
  // The menu and the toast stay mounted and are shown through `visible`. Each onDismiss must set
  // its flag back to false, or the next press would set true to true and nothing would open.
  return (
    <View style={styles.inviteRow}>
      <NewZorviButton
        IconLeft={Share}
        height={48}
        label={t('invites:invite')}
        mode="outlined"
        onPress={() => setIsInviting(true)}
        size="tiny"
        testID={TestId.GroupSettings_Invite}
      />
      <Spacer />
      {vanityUrl !== '' && <CopyableLink link={groupLink(vanityUrl)} onPress={confirmCopy} />}
      <InviteMembersMenu
        context="groupTab"
        onDismiss={() => setIsInviting(false)}
        visible={isInviting}
      />
      <FullScreenToast
        Icon={Check}
        onDismiss={() => setIsCopied(false)}
        subtext={t('groupSettings:pasteLinkToSocialMedia')}
        text={t('shared:linkCopied')}
        visible={isCopied}
      />
    </View>
  )
}

function MilestoneTip() {
  const {communityId} = use(CommunityContext)
  // Without a milestone there is nothing to celebrate, and the tip is left out.
  const milestone = useHighestCheckInMilestone(communityId)
  const [, showMilestone] = useCheckInMilestoneAlertVisibility()
  const {t} = useTranslation()
  // The variant is part of the interaction id, so a tip for a new milestone is not mixed up with
  // the one before. The tip can't be dismissed and has no limit on impressions. Pressing it opens
  // the same dialog as the referrer does.
  return milestone ? (
    <DismissableTip
      Icon={PartyPopper}
      dismissable={false}
      enabled
      header={t('groupSettings:checkInMilestone.label')}
      iconSize="medium"
      maxImpressions={null}
      onPress={showMilestone}
      text={t('groupSettings:checkInMilestone.tipBody')}
      userInteractionId={`${AnalyticsEvent.CheckInMilestone_Tip}-${milestone.variant}`}
      variant="vibrant"
    />
  ) : null
}

/**
 * The page fills narrow screens and is centred on wide ones. It needs the width of 100%, because
 * `alignSelf: 'center'` would otherwise shrink it to its content.
 */
const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING},
  inviteRow: {...ViewStyles.Row, padding: StyleConstants.SPACING},
  milestones: {
    gap: StyleConstants.SPACING,
    paddingBottom: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
  },
  padded: {paddingHorizontal: StyleConstants.SPACING},
  page: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: 10 * StyleConstants.SPACING,
    width: '100%',
  },
  search: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
})
