import {useState} from 'react'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ShowAmbassadorAssistantSelector} from '@/model/members/memberSelectors'
import {useUpdateCommunityMemberMutation} from '@/model/members/updateCommunityMember'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {InAppTutorial} from '@/ui/tips/InAppTutorial'

/** Asks a nominated member whether they want to be a group rep. */
export function NominationCard() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  const isNominated = useSelector(ShowAmbassadorAssistantSelector)
  const {mutate} = useUpdateCommunityMemberMutation(communityId, useSelector(selectActiveUserId))
  const [failures, setFailures] = useState(0)

  const answer = (ambassadorStatus: 'active' | null) => {
    logger.logEvent(
      ambassadorStatus ? AnalyticsEvent.AMBASSADOR_ACCEPTED : AnalyticsEvent.AMBASSADOR_REJECTED,
    )
    // Clears the error of an earlier attempt.
    dispatchSnackbar({type: 'clearFailure'})
    mutate(
      {ambassadorStatus, communityId, type: 'communityMember'},
      {
        onError: () => {
          setFailures(count => count + 1)
          dispatchSnackbar({
            payload: {text: t('shared:genericErrorTryAgainLater'), variant: 'danger'},
            type: 'show',
          })
        },
      },
    )
  }
  return (
    <InAppTutorial
      // Shows the card again after a failure: pressing a button hides it.
      key={failures}
      buttons={[
        {label: t('members:nominationDecline'), onPress: () => answer(null)},
        {label: t('members:nominationAccept'), onPress: () => answer('active'), style: 'primary'},
      ]}
      containerStyle={styles.card}
      text={t('members:nominationBody')}
      visible={isNominated}
    />
  )
}

const styles = StyleSheet.create({card: {margin: StyleConstants.SPACING}})
