/*
 * Shows a row of count tiles on a member's profile and logs how they are viewed and pressed.
 * UserMetrics gathers what depends on the signed-in user: whether the profile is their own, their
 * role permissions and the experiment flag. It passes these as plain props to PureUserMetrics,
 * which lets findShownMetrics pick the metrics and draws one tile for each from metricTiles. The
 * invite tile can also open the invite menu, whose open state lives in PureUserMetrics.
 */
import CircleCheck from 'lucide-react-native/icons/circle-check'
import HeartHandshake from 'lucide-react-native/icons/heart-handshake'
import Megaphone from 'lucide-react-native/icons/megaphone'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {ExperimentFlags} from '@/model/analytics/experiments/ExperimentFlags'
import {useFlag} from '@/model/analytics/experiments/useFlag'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {useMemberMetricsListener} from '@/model/members/useMemberMetricsListener'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findShownMetrics} from './profileMetrics'

type UserMetricsProps = {
  adminPermission: boolean
  communityId: string
  member: CommunityMemberRecord | null
}

/**
 * Keyed by the metric ids that findShownMetrics returns, since each tile is looked up with the id
 * alone. A new id needs an entry here, or destructuring its tile below would fail.
 */
const metricTiles = {
  attended: {
    Icon: CircleCheck,
    label: 'userProfile:attended',
    testID: TestId.UserProfile_AttendedCounts,
  },
  hosted: {Icon: Megaphone, label: 'userProfile:hosted', testID: TestId.UserProfile_HostedCounts},
  invites: {
    Icon: HeartHandshake,
    label: 'userProfile:invited',
    testID: TestId.UserProfile_InviteCounts,
  },
} as const

/**
 * How many events a member attended and hosted, and how many people they invited. Users always see their own
 * attendance.
 */
export function UserMetrics(props: UserMetricsProps) {
  const {communityId, member} = props
  // Own profiles widen what is displayed, not what the listener is told: hasCheckInPermission
  // below is true for the owner, while the listener gets the role permission alone.
  const isOwn = useSelector(selectActiveUserId) === member?.id
  const hasPermission = useHasRolePermission({communityId, permission: 'checkInsRead'})
  useMemberMetricsListener(communityId, hasPermission)
  return (
    <PureUserMetrics
      {...props}
      experiment={useFlag(ExperimentFlags.InviteCount_UserProfile)}
      hasCheckInPermission={isOwn || hasPermission}
      canInvite={useHasRolePermission({communityId, permission: 'invitesCreate'})}
    />
  )
}

/**
 * The answers to the permission and experiment questions come in as props, so each combination can
 * be rendered without setting up roles or flags.
 */
type PureUserMetricsProps = UserMetricsProps & {
  /** Shows the invite count too. */
  experiment: boolean
  hasCheckInPermission: boolean
  canInvite: boolean
}

export function PureUserMetrics({
  adminPermission,
  communityId,
  experiment,
  hasCheckInPermission,
  canInvite,
  member,
}: PureUserMetricsProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isInviting, startInviting, stopInviting] = useZorviDialogState()
  // A member that hasn't loaded, or has no metrics, counts as 0 invites in the logged event.
  const inviteCounts = member?.metrics?.allTimeInviteCount ?? 0
  // Logs only while the experiment is on, and again whenever the group or the count changes. If
  // the count goes from 0 to 5 once the member loads, two events are sent, with 0 and then 5.
  useEffect(() => {
    if (!experiment) return
    logger.logEvent(AnalyticsEvent.UserProfile_UserMetrics_Viewed, {inviteCounts})
  }, [communityId, experiment, inviteCounts, logger])

  const metrics = findShownMetrics(member?.metrics, {
    adminPermission,
    hasCheckInPermission,
    hasInviteCounts: experiment,
  })
  // Has to stay below the hooks. Returning before them would change the number of hooks between
  // renders as metrics arrive, which React doesn't allow.
  if (metrics.length === 0) return null
  return (
    <View style={styles.row}>
      {metrics.map(({count, id}) => {
        const {Icon, label, testID} = metricTiles[id]
        // Without the permission to create invites, the invite tile behaves like the others: a
        // press is logged and nothing opens.
        const opensMenu = id === 'invites' && canInvite
        // Logs the press for each tile, whether or not the menu opens, with the metric id telling
        // the tiles apart.
        const press = () => {
          if (opensMenu) startInviting()
          logger.logEvent(AnalyticsEvent.UserProfile_UserMetrics_Clicked, {metric: id})
        }
        return (
          <FadingPressable
            // Only the invite count opens something. Presses on the others are logged for
            // analytics, so they stay out of the tab order.
            tabIndex={opensMenu ? 0 : -1}
            key={id}
            onPress={press}
            role={opensMenu ? 'button' : undefined}
            style={styles.tile}
            testID={testID}
          >
            <ZorviTypography variant="title2-semibold">{count}</ZorviTypography>
            <View style={styles.label}>
              <Icon color={NewPalette.grey[950]} size={16} />
              <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
                {t(label)}
              </ZorviTypography>
            </View>
          </FadingPressable>
        )
      })}
      <InviteMembersMenu context="userProfile" onDismiss={stopInviting} visible={isInviting} />
    </View>
  )
}

const styles = StyleSheet.create({
  label: {...ViewStyles.Row, gap: 4},
  row: {flexDirection: 'row', justifyContent: 'space-around'},
  tile: {alignItems: 'center', gap: 4},
})
