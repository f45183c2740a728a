import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {NewPalette} from '../../../ui/look/palette'
import {TextStyles} from '../../../ui/look/textStyles'
import {FullScreenToast} from '../../../ui/overlays/FullScreenToast'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserEmail} from '../../auth/userSettingsSelectors'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import {WarmUpFunction} from '../../data/WarmUpFunction'

type EmailPreviewState = 'busy' | 'error' | 'idle' | 'success'

/** Sends the invitation's e-mail to the person who is about to send it to others. */
export function InviteEmailPreviewLink({
  communityId,
  eventId,
}: {
  communityId: string
  eventId: string
}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const userEmail = useSelector(selectActiveUserEmail)
  const [state, setState] = useState<EmailPreviewState>('idle')
  const name = eventId ? 'events-sendEventInviteEmails' : 'invites-sendGroupInviteEmails'
  useEffect(() => void WarmUpFunction(name, logger), [logger, name])

  const send = async () => {
    if (state !== 'idle') return
    Keyboard.dismiss()
    setState('busy')
    logger.logEvent(AnalyticsEvent.INVITE_EMAIL_PREVIEW, {eventId})
    try {
      await FirebaseFunctionsCallable({
        logger,
        name,
        payload: {communityId, emails: [userEmail], isPreview: true, ...(eventId && {eventId})},
      })
      setState('success')
    } catch (error) {
      logger.logError(error, 'error sending invite email preview', {communityId, eventId})
      setState('error')
    }
  }

  return (
    <View style={styles.column}>
      <NewZorviButton
        busy={state === 'busy'}
        color={NewPalette.grey[500]}
        label={t('shared:sendMePreview')}
        mode="outlined"
        onPress={() => void send()}
        size="large"
        width={250}
      />
      <ZorviTypography align="center" style={TextStyles.body3}>
        {`${t('invites:whatInviteLooksLike')}\n${t('shared:sendToYou')}`}
      </ZorviTypography>
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setState('idle')}
        subtext={t('shared:checkYourInbox', {userEmail})}
        text={t('shared:previewSent')}
        visible={state === 'success'}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={() => setState('idle')}
        text={t('shared:genericErrorShort')}
        visible={state === 'error'}
      />
    </View>
  )
}

const styles = StyleSheet.create({column: {alignItems: 'center', gap: 8}})
