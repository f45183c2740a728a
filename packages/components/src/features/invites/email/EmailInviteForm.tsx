import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '../../../ui/inputs/NewZorviTextInput'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {FullScreenToast} from '../../../ui/overlays/FullScreenToast'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../translations/useTranslation'
import {AnalyticsEvent} from '../../../model/analytics/AnalyticsEvent'
import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../../model/data/FirebaseFunctionsCallable'
import {WarmUpFunction} from '../../../model/data/WarmUpFunction'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {FirebaseCreateEmailInvites} from '../../../model/invites/FirebaseCreateEmailInvites'
import {InviteEmailPreviewLink} from './InviteEmailPreviewLink'
import {splitAddresses} from './splitAddresses'

export type EmailInviteFormProps = {
  communityId: string
  context: string
  eventId: string
  inviteId: string
  inviteType: string
}

type Outcome = 'error' | 'invalid' | 'sent'

const examples = ['1. ada@example.com', '2. ben@example.com', '3. chi@example.com', '...'].join(
  '\n',
)

/** Invites many people at once; what isn't an address stays in the box to be corrected. */
export function EmailInviteForm({
  communityId,
  context,
  eventId,
  inviteId,
  inviteType,
}: EmailInviteFormProps) {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const [text, setText] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [outcome, setOutcome] = useState<Outcome>()
  const [{invalid, valid}, setSent] = useState(() => splitAddresses(''))

  const functionName = eventId ? 'events-sendEventInviteEmails' : 'invites-sendEmailInvites'
  useEffect(() => void WarmUpFunction(functionName, logger), [functionName, logger])

  const send = (emails: readonly string[]) =>
    eventId
      ? FirebaseFunctionsCallable({
          logger,
          name: 'events-sendEventInviteEmails',
          payload: {communityId, emails, eventId, inviteId},
        })
      : dispatch(FirebaseCreateEmailInvites({communityId, emails, logger}))

  const submit = async () => {
    Keyboard.dismiss()
    setIsBusy(true)
    const addresses = splitAddresses(text)
    setSent(addresses)
    logger.logEvent(AnalyticsEvent.INVITE_EMAIL_SENT, {
      context,
      eventId,
      invalid: addresses.invalid.length,
      inviteType,
      valid: addresses.valid.length,
    })
    try {
      if (addresses.valid.length > 0) await send(addresses.valid)
      setText(addresses.invalid.join('\n'))
      if (addresses.valid.length > 0) setOutcome('sent')
      else setOutcome(addresses.invalid.length > 0 ? 'invalid' : undefined)
    } catch (error) {
      logger.logError(error, 'Failed to send invite emails', {
        communityId,
        context,
        eventId,
        inviteId,
      })
      setOutcome('error')
    }
    setIsBusy(false)
  }

  return (
    <DropShadowScrollView contentContainerStyle={styles.content} keyboardOffset={100}>
      <ZorviTypography>{t('invites:inviteByEmailDescription')}</ZorviTypography>
      <NewZorviTextInput
        accessibilityLabel={t('invites:inviteByEmail')}
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
        editable={!isBusy}
        error={
          invalid.length > 0 &&
          `${t('shared:invalidEmail', {count: invalid.length})}: ${invalid.join(', ')}`
        }
        keyboardType="email-address"
        maxHeight={240}
        multiline
        numberOfLines={4}
        onChangeText={setText}
        placeholder={examples}
        testID={TestId.InviteByEmail_Input}
        textContentType="emailAddress"
        value={text}
      />
      <NewZorviButton
        busy={isBusy}
        color={NewPalette.fg}
        disabled={text === ''}
        label={t('invites:sendInvites')}
        onPress={() => void submit()}
        size="large"
        style={styles.button}
        testID={TestId.InviteByEmail_InviteButton}
        width={250}
      />
      <InviteEmailPreviewLink communityId={communityId} eventId={eventId} />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={() => setOutcome(undefined)}
        subtext={t('shared:emailErrorSubText')}
        text={t('shared:genericErrorShort')}
        visible={outcome === 'error'}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setOutcome(invalid.length > 0 ? 'invalid' : undefined)}
        testID={TestId.InviteByEmail_Success}
        text={t('invites:invitesSent', {count: valid.length})}
        visible={outcome === 'sent'}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={() => setOutcome(undefined)}
        text={t('shared:invalidEmail', {count: invalid.length})}
        visible={outcome === 'invalid'}
      />
    </DropShadowScrollView>
  )
}

const styles = StyleSheet.create({
  button: {alignSelf: 'center'},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
