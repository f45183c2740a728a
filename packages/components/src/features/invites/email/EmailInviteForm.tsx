import {NavigationContext} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useContext, useEffect, useState} from 'react'
import {Keyboard, StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {CommunityInviteesQueryKey} from '@/model/invites/communityInviteesQueryKey'
import {
  type EmailInvitesAnswer,
  FirebaseCreateEmailInvites,
} from '@/model/invites/FirebaseCreateEmailInvites'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InviteEmailPreviewLink} from './InviteEmailPreviewLink'
import {sendInParts} from './sendInParts'
import {splitAddresses} from './splitAddresses'

export type EmailInviteFormProps = {
  communityId: string
  context: string
  eventId: string
  inviteId: string
  inviteType: string
}

const outcomes = ['sent', 'heldBack', 'error', 'invalid'] as const
type Outcome = (typeof outcomes)[number]
/** The number of addresses per outcome. One toast after the other shows them. */
type Counts = Record<Outcome, number>

const findNextOutcome = (counts: Counts, after?: Outcome) =>
  outcomes
    .slice(outcomes.findIndex(outcome => outcome === after) + 1)
    .find(outcome => counts[outcome] > 0)

const examples = ['1. ada@example.com', '2. ben@example.com', '3. chi@example.com', '...'].join(
  '\n',
)

/** Invites several people by e-mail. Invalid and unsent addresses stay in the input. */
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
  const queryClient = useQueryClient()
  const [text, setText] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  useMarkSending(isBusy)
  // Profiles opened from a sheet or dialog, which offer invitations too, have no screen to guard.
  const screen = useContext(NavigationContext)
  const [outcome, setOutcome] = useState<Outcome>()
  const [failureKey, setFailureKey] = useState<TextKey>('shared:emailErrorSubText')
  const [invalid, setInvalid] = useState<readonly string[]>([])
  const [counts, setCounts] = useState<Counts>({error: 0, heldBack: 0, invalid: 0, sent: 0})

  const functionName = eventId ? 'events-sendEventInviteEmails' : 'invites-sendEmailInvites'
  useEffect(() => void WarmUpFunction(functionName, logger), [functionName, logger])

  /** Returns the addresses that were skipped, because they were invited a short time ago. */
  const send = async (emails: readonly string[]) => {
    if (!eventId) {
      const result = await dispatch(FirebaseCreateEmailInvites({communityId, emails, logger}))
      void queryClient.invalidateQueries({queryKey: CommunityInviteesQueryKey(communityId)})
      return result?.heldBack ?? []
    }
    const {data} = await FirebaseFunctionsCallable<EmailInvitesAnswer>({
      logger,
      name: 'events-sendEventInviteEmails',
      payload: {communityId, emails, eventId, inviteId},
    })
    return data?.heldBack ?? []
  }

  const submit = async () => {
    Keyboard.dismiss()
    setIsBusy(true)
    const addresses = splitAddresses(text)
    setInvalid(addresses.invalid)
    logger.logEvent(AnalyticsEvent.INVITE_EMAIL_SENT, {
      context,
      eventId,
      invalid: addresses.invalid.length,
      inviteType,
      valid: addresses.valid.length,
    })
    const {error, heldBack, unsent} = await sendInParts(addresses.valid, send)
    if (error) {
      logger.logError(error, 'Failed to send invite emails', {
        communityId,
        context,
        eventId,
        inviteId,
      })
      setFailureKey(refusalKey(error) ?? 'shared:emailErrorSubText')
    }
    const newCounts = {
      error: unsent.length,
      heldBack: heldBack.length,
      invalid: addresses.invalid.length,
      sent: addresses.valid.length - heldBack.length - unsent.length,
    }
    // Keeps the text as typed if nothing was sent.
    if (!error || unsent.length < addresses.valid.length) {
      setText([...addresses.invalid, ...unsent].join('\n'))
    }
    setCounts(newCounts)
    setOutcome(findNextOutcome(newCounts))
    setIsBusy(false)
  }

  return (
    <DropShadowScrollView contentContainerStyle={styles.content} keyboardOffset={100}>
      {screen && <LeaveGuard hasUnsavedChanges={!isBusy && text !== ''} isSaving={false} />}
      <ZorviTypography>{t('invites:inviteByEmailDescription')}</ZorviTypography>
      <NewZorviTextInput
        accessibilityLabel={t('invites:inviteByEmail')}
        autoCapitalize="none"
        autoFocus
        editable={!isBusy}
        error={
          invalid.length > 0 &&
          `${t('shared:invalidEmail', {count: invalid.length})}: ${invalid.join(', ')}`
        }
        keyboardType="email-address"
        maxHeight={240}
        maxTextLength={Infinity}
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
        subtext={t(failureKey)}
        text={t('shared:genericErrorShort')}
        visible={outcome === 'error'}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setOutcome(findNextOutcome(counts, 'sent'))}
        testID={TestId.InviteByEmail_Success}
        text={t('invites:emailsSent', {count: counts.sent})}
        visible={outcome === 'sent'}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setOutcome(findNextOutcome(counts, 'heldBack'))}
        subtext={t('invites:invitedBeforeDetail')}
        text={t('invites:invitedBefore', {count: counts.heldBack})}
        visible={outcome === 'heldBack'}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={() => setOutcome(undefined)}
        text={t('invites:emailsInvalid', {count: invalid.length})}
        visible={outcome === 'invalid'}
      />
    </DropShadowScrollView>
  )
}

const styles = StyleSheet.create({
  button: {alignSelf: 'center'},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
