import X from 'lucide-react-native/icons/x'
import {StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {InertView} from '@/ui/focus/InertView'
import {lastTenDigits} from './inviteRecommendation'
import {InviteStyles} from './InviteStyles'
import {SmsContactInviteRecommendation} from './SmsContactInviteRecommendation'
import {useRemoveInviteRecommendationMutation} from './useRemoveInviteRecommendationMutation'
import {ZorviUserInviteRecommendation} from './ZorviUserInviteRecommendation'

type OneInviteRecommendationProps = {
  communityId: string
  context: string
  fullName: string
  inviteeUserId?: string
  /** Invited or dismissed just now. */
  isRemoved?: boolean
  phoneNumber?: string
  /** Whether the back end recommended this person. The user can then remove them from the list. */
  recommended?: boolean
}

/** The row of a person whom the user can invite. */
export function OneInviteRecommendation({
  communityId,
  context,
  fullName,
  inviteeUserId = '',
  isRemoved = false,
  phoneNumber = '',
  recommended = false,
}: OneInviteRecommendationProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const removal = useRemoveInviteRecommendationMutation()
  if (!inviteeUserId && !phoneNumber) return null

  const dismiss = () => {
    logger.logEvent(
      AnalyticsEvent.InviteRecommendations_Dismiss,
      inviteeUserId ? {context, inviteeUserId, type: 'zorviUser'} : {context, type: 'contactBook'},
    )
    removal.mutate({
      communityId,
      type: 'inviteRecommendation',
      ...(inviteeUserId
        ? {userId: inviteeUserId}
        : {phoneNumberLast10: lastTenDigits(phoneNumber)}),
    })
  }

  // Lists reuse their rows. The key resets the row's state, such as a running request, for the next person.
  return (
    <InertView
      isInert={isRemoved}
      key={inviteeUserId || phoneNumber}
      style={[InviteStyles.row, isRemoved && styles.removed]}
    >
      {inviteeUserId ? (
        <ZorviUserInviteRecommendation
          contactBookName={fullName}
          context={context}
          inviteeUserId={inviteeUserId}
        />
      ) : (
        <SmsContactInviteRecommendation
          contactBookName={fullName}
          context={context}
          phoneNumber={phoneNumber}
          recommended={recommended}
        />
      )}
      {recommended && (
        <SimpleIconButton
          Icon={X}
          accessibilityLabel={`${t('shared:close')}: ${fullName}`}
          onPress={dismiss}
          size={16}
        />
      )}
    </InertView>
  )
}

const styles = StyleSheet.create({removed: {opacity: 0.3, pointerEvents: 'none'}})
