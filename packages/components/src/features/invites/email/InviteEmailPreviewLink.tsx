import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useConfirmAddress} from '@/model/auth/emailVerification/useConfirmAddress'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {type EventsRootState, selectEvent} from '@/model/events/eventsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type EmailPreviewState = 'busy' | 'error' | 'idle' | 'success'

type InviteEmailPreviewLinkProps = {communityId: string; eventId: string}

/** Sends a preview of the invitation e-mail to the user's own address. */
export function InviteEmailPreviewLink(props: InviteEmailPreviewLinkProps) {
  // Hidden for users without an e-mail address.
  return useSelector(selectActiveUserEmail) ? <PreviewLink {...props} /> : null
}

function PreviewLink({communityId, eventId}: InviteEmailPreviewLinkProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  // Since schema version 2, events are found without their group's id.
  const needsGroupId = useSelector(
    (state: EventsRootState) => (selectEvent(state, eventId)?.schemaVersion ?? 1) === 1,
  )
  const confirmAddress = useConfirmAddress()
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
        payload: {
          communityId: needsGroupId ? communityId : null,
          emails: [userEmail],
          isPreview: true,
          ...(eventId && {eventId}),
        },
      })
      setState('success')
    } catch (error) {
      if (await confirmAddress(error).catch(() => false)) {
        setState('idle')
        return
      }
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
