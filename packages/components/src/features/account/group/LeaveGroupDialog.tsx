import {useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {NewPalette} from '../../../ui/look/palette'
import {NewZorviDialog} from '../../../ui/overlays/NewZorviDialog'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserId} from '../../auth/authSelectors'
import {CommunityContext} from '../../groups/CommunityContext'
import {FirebaseLeaveCommunity} from '../../groups/FirebaseLeaveCommunity'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {ZorviLinks} from '../../navigation/ZorviLinks'
import {PaidMembershipStatus} from '../../payments/membershipRecords'
import {selectUserMembershipStatus, type PaymentsRootState} from '../../payments/stripeSelectors'
import {useAppDispatch} from '../../store/useAppDispatch'

const unpaid: readonly string[] = [PaidMembershipStatus.NONE, PaidMembershipStatus.TRIALING]

/** Says that a paid membership ends too, where there is one. */
export function LeaveGroupDialog(props: {onDismiss: () => void; visible: boolean}) {
  const {onDismiss, visible} = props
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const membership = useSelector((state: PaymentsRootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const [isLeaving, setIsLeaving] = useState(false)

  const sellsMemberships = communityProfile?.membershipAcceptedProductIds !== undefined
  // Until the status is here, nobody is told that leaving costs nothing.
  const isKnown = !sellsMemberships || membership !== null
  const pays = isKnown && !!membership?.status && !unpaid.includes(membership.status)

  const leave = async () => {
    setIsLeaving(true)
    logger.logEvent(AnalyticsEvent.COMMUNITY_LEFT)
    try {
      await dispatch(FirebaseLeaveCommunity(communityId, userId, logger))
      navigation.goToDeepLink(ZorviLinks.MyAccount())
      onDismiss()
    } catch {
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
    setIsLeaving(false)
  }

  return (
    <NewZorviDialog
      actions={null}
      body={`You will be removed from "${communityProfile?.communityName ?? ''}"${pays ? ' and your paid membership will not renew' : ''}. You can rejoin anytime.`}
      dismissable={!isLeaving}
      onDismiss={onDismiss}
      title={pays ? 'Leave and cancel membership?' : 'Leave group?'}
      visible={visible}
    >
      <NewZorviButton
        busy={isLeaving || !isKnown}
        color={NewPalette.error.base}
        label="Leave group"
        mode="outlined"
        onPress={() => void leave()}
        size="large"
        testID={TestId.GroupSettings_LeaveGroupConfirm}
      />
      <NewZorviButton disabled={isLeaving} label="Stay" onPress={onDismiss} size="large" />
    </NewZorviDialog>
  )
}
