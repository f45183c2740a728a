import {NavigationContext} from '@react-navigation/native'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FeedbackFirebase} from '@/model/content/feedback/FeedbackFirebase'
import {requestAppReview} from '@/model/device/appReview'
import type {EventRecord} from '@/model/events/eventRecords'
import {HumanReadableDate} from '@/model/events/rules/eventTexts'
import {selectAllCommunityProfiles} from '@/model/groups/communitiesSelectors'
import {useDeviceTimezone} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ExpandableView} from '@/ui/layout/ExpandableView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {MarkSending, useDismissOverlay} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import type {SnackbarOptions} from '@/ui/overlays/snackbar/snackbarOptions'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {FeedbackRatingSelection} from './FeedbackRatingSelection'

type FeedbackCardProps = {
  communityId: string
  /** If omitted, the feedback is about the group. */
  event?: EventRecord
  onDismiss: () => void
  /** Called when the feedback has been saved or canceled. */
  onEnd?: () => void
  snackbarConfig?: Partial<SnackbarOptions>
  visible: boolean
}

const maxTextLength = 500
const reviewDelay = 4000
const empty = {anonymous: false, permissionToReuse: true, rating: 0, testimonialText: ''}

/** Sheet for rating a group or one of its events. Keeps the input if sending fails. */
export function FeedbackCard(props: FeedbackCardProps) {
  // Resets the input for another group or event.
  return <Card {...props} key={`${props.communityId} ${props.event?.eventId ?? ''}`} />
}

function Card(props: FeedbackCardProps) {
  const {communityId, event, onDismiss, onEnd, snackbarConfig, visible} = props
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const [input, setInput] = useState(empty)
  const [isBusy, setIsBusy] = useState(false)
  const change = (changes: Partial<typeof empty>) => setInput(current => ({...current, ...changes}))
  const isOpen = input.rating > 0
  // After leaving a group, the sheet opens outside the screens, and stays open when another one opens.
  const screen = useContext(NavigationContext)

  const close = () => {
    Keyboard.dismiss()
    onDismiss()
  }
  const submit = async () => {
    setIsBusy(true)
    const eventId = event?.eventId
    const mayShare = input.permissionToReuse && !input.anonymous
    try {
      const feedback = {...input, communityId, eventId, permissionToReuse: mayShare, userId}
      await FeedbackFirebase.SubmitFeedback({communityId, eventId, feedback}, logger)
      // Doesn't log the text or its author, which only organizers may see.
      logger.logEvent(AnalyticsEvent.Feedback_Submit, {
        context: 'event',
        eventId,
        rating: input.rating,
      })
      setInput(empty)
      onEnd?.()
      close()
      showSnackbar({
        testID: TestId.Feedback_Success,
        text: t('giveFeedback:success'),
        ...snackbarConfig,
      })
      if (!event && input.rating === 5) setTimeout(() => void requestAppReview(), reviewDelay)
    } catch (error) {
      logger.logError(error, 'failed to submit feedback', {communityId, eventId})
      close()
      showSnackbar({
        testID: TestId.Feedback_Success,
        text: t('shared:genericErrorShort'),
        variant: 'danger',
        ...snackbarConfig,
      })
    }
    setIsBusy(false)
  }

  const sheet = (
    <ZorviContextualMenu
      detached
      dismissable={false}
      keyboardBlurBehavior="restore"
      onDismiss={onDismiss}
      visible={visible}
    >
      <MarkSending isSending={isBusy} />
      <View style={styles.content}>
        <View style={styles.handle} />
        <ZorviTypography role="heading" variant="title2-semibold">
          {t(event ? 'giveFeedback:giveEventFeedback' : 'giveFeedback:giveFeedback')}
        </ZorviTypography>
        <Target communityId={communityId} event={event} />
        <FeedbackRatingSelection onChange={rating => change({rating})} rating={input.rating} />
        <ExpandableView visible={isOpen}>
          <View style={styles.details}>
            <NewZorviTextInput
              label={t('giveFeedback:improvementPrompt3')}
              maxLength={maxTextLength}
              multiline
              onChangeText={testimonialText => change({testimonialText})}
              placeholder={t('giveFeedback:improvementPlaceholder')}
              testID={TestId.Feedback_ImprovementForm}
              value={input.testimonialText}
            />
            <SwitchControl
              onValue={anonymous => change({anonymous})}
              testID={TestId.Feedback_AnonymousOption}
              title={t('giveFeedback:submitAnonymouslyOption')}
              value={input.anonymous}
            />
            <SwitchControl
              disabled={input.anonymous}
              onValue={permissionToReuse => change({permissionToReuse})}
              testID={TestId.Feedback_ShareOption}
              title={t(event ? 'giveFeedback:shareOptionEvent' : 'giveFeedback:shareOption')}
              value={input.permissionToReuse && !input.anonymous}
            />
          </View>
        </ExpandableView>
        <NewZorviButton
          busy={isBusy}
          disabled={!isOpen}
          label={t('giveFeedback:submit')}
          onPress={() => void submit()}
          size="medium"
          testID={TestId.Feedback_Submit}
        />
        <CancelButton
          isBusy={isBusy}
          onCancel={() => {
            setInput(empty)
            onEnd?.()
            close()
          }}
        />
      </View>
    </ZorviContextualMenu>
  )
  return (
    <>
      {screen && (
        <LeaveGuard
          hasUnsavedChanges={visible && !isBusy && input.testimonialText !== ''}
          isSaving={false}
        />
      )}
      {sheet}
    </>
  )
}

/** While sending, this only closes the sheet. */
function CancelButton({isBusy, onCancel}: {isBusy: boolean; onCancel: () => void}) {
  const leave = useDismissOverlay()
  const {t} = useTranslation()
  return (
    <NewZorviButton
      label={t('shared:cancel')}
      mode="outlined"
      onPress={isBusy ? leave : onCancel}
      size="medium"
    />
  )
}

function Target({communityId, event}: Pick<FeedbackCardProps, 'communityId' | 'event'>) {
  const profile = useSelector(selectAllCommunityProfiles)[communityId]
  const {t} = useTranslation()
  const viewerZone = useDeviceTimezone()
  const picture = event ? event.image : profile?.heroImageUrl
  return (
    <View style={styles.target}>
      {picture ? (
        <ZorviImage resizeHeight={112} resizeWidth={112} style={styles.picture} uri={picture} />
      ) : null}
      <View style={styles.name}>
        <ZorviTypography numberOfLines={2} variant="body1-medium">
          {event ? event.name : profile?.communityName}
        </ZorviTypography>
        {event && (
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('events:dateAttended', {date: HumanReadableDate(event.timestamp ?? 0, viewerZone)})}
          </ZorviTypography>
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  details: {gap: StyleConstants.SPACING},
  handle: {
    alignSelf: 'center',
    backgroundColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    height: 4,
    width: 40,
  },
  name: {flex: 1, gap: 4},
  picture: {borderRadius: StyleConstants.ROUNDNESS, height: 56, width: 56},
  target: {alignItems: 'center', flexDirection: 'row', gap: 12},
})
