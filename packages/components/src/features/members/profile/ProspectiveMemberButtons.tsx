import {useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent, type AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {getErrorCode} from '@/model/data/getErrorCode'
import {selectCommunityProspects} from '@/model/groups/communitiesSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

export const ProspectDecisionUiState = {APPROVING: 1, IDLE: 0, REJECTING: 2} as const
export type ProspectDecisionUiState =
  (typeof ProspectDecisionUiState)[keyof typeof ProspectDecisionUiState]
const {APPROVING, IDLE, REJECTING} = ProspectDecisionUiState

type ProspectiveMemberButtonsProps = {
  communityId: string
  memberId: string
  /** Called after the request has been approved or rejected. */
  onConfirm?: () => void
}

/** Another leader has already answered the request, or the user has withdrawn it. */
const isRequestGone = (error: unknown) => getErrorCode(error) === 'failed-precondition'

/** Buttons that approve or reject a request to join. */
export function ProspectiveMemberButtons({
  communityId,
  memberId,
  onConfirm,
}: ProspectiveMemberButtonsProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const [state, setState] = useState<ProspectDecisionUiState>(IDLE)
  const [confirming, setConfirming] = useState<'approve' | 'reject' | null>(null)
  const request = useSelector(selectCommunityProspects)[communityId]?.[memberId]
  const isDeciding = useRef(false)

  useEffect(() => void WarmUpFunction('members-approveCommunityProspect', logger), [logger])

  const decide = async (
    busyState: ProspectDecisionUiState,
    event: AnalyticsEventName,
    sendDecision: () => Promise<void>,
  ) => {
    if (isDeciding.current) return
    isDeciding.current = true
    setState(busyState)
    // Clears the error of the other answer.
    dispatchSnackbar({type: 'clearFailure'})
    logger.logEvent(event)
    try {
      await sendDecision()
      onConfirm?.()
    } catch (error) {
      if (isRequestGone(error)) onConfirm?.()
      else {
        logger.logError(error, 'deciding about a request to join', {communityId, memberId})
        showSnackbar({
          text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
          variant: 'danger',
        })
      }
    } finally {
      isDeciding.current = false
      setState(IDLE)
    }
  }
  const approve = () =>
    decide(APPROVING, AnalyticsEvent.MEMBER_ACCEPT, () =>
      MembersFirebase.InviteProspectiveMember({communityId, prospectUserId: memberId}),
    )
  const reject = () =>
    decide(REJECTING, AnalyticsEvent.MEMBER_IGNORE, () =>
      MembersFirebase.IgnoreProspectiveMember(communityId, memberId, request),
    )

  const cancel = {label: t('shared:cancel')}
  return (
    <View style={styles.row}>
      <ZorviIconButton
        busy={state === REJECTING}
        disabled={state === APPROVING}
        icon="close"
        iconColor={NewPalette.error.base}
        label={t('members:reject')}
        labelColor={NewPalette.error.base}
        onPress={() => setConfirming('reject')}
        size={56}
        style={styles.button}
        testID={TestId.Prospect_Reject}
      />
      <ZorviIconButton
        busy={state === APPROVING}
        disabled={state === REJECTING}
        icon="check"
        iconColor={NewPalette.primary.base}
        label={t('members:approve')}
        labelColor={NewPalette.primary.dark}
        onPress={() => setConfirming('approve')}
        size={56}
        style={styles.button}
        testID={TestId.Prospect_Approve}
      />
      <ZorviDialog
        actions={[
          cancel,
          {
            color: NewPalette.error.base,
            label: t('members:reject'),
            onPress: reject,
            testID: TestId.Prospect_RejectConfirm,
          },
        ]}
        body={t('members:rejectRequestBody')}
        onDismiss={() => setConfirming(null)}
        title={t('members:rejectRequestTitle')}
        visible={confirming === 'reject'}
      />
      <ZorviDialog
        actions={[
          cancel,
          {label: t('members:approve'), onPress: approve, testID: TestId.Prospect_ApproveConfirm},
        ]}
        body={t('members:approveRequestBody')}
        onDismiss={() => setConfirming(null)}
        title={t('members:approveRequestTitle')}
        visible={confirming === 'approve'}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {flexBasis: 100, maxWidth: 100},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING, justifyContent: 'center'},
})
