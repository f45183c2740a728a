import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {EditEventNoticationOptionsMenu} from '@/features/eventEditor/EditEventNoticationOptionsMenu'
import {
  LinkBankAccountDialog,
  requiresBankLinkToPublish,
} from '@/features/eventEditor/payments/LinkBankAccountDialog'
import {explainSaveFailure} from '@/features/eventEditor/explainSaveFailure'
import {useOpenSavedEvent} from '@/features/eventEditor/useOpenSavedEvent'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import type {EventRecord} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'

const usePublishDraft = (event: EventRecord) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const openSavedEvent = useOpenSavedEvent()
  const {communityId = '', eventId = ''} = event
  return async (notificationMode: EventNotificationMode) => {
    const draft = {communityId, eventId, logger, notificationMode}
    const publishedId = (await EventsFirebase.CreateEventFromDraft(draft)) || eventId
    void dispatch(IncrementUserInteraction('Events_Create'))
    logger.logEvent(AnalyticsEvent.EVENTS_CREATE, {
      collaborators: Object.keys(event.collaborators ?? {}).length,
      duplicating: false,
      eventId: publishedId,
      fromDraft: true,
      isPaidEvent: IsPaidEvent(event),
      notificationMode,
    })
    openSavedEvent({communityId, eventId: publishedId})()
  }
}

/** The buttons below a draft: edit and publish. */
export function DraftBar({event}: {event: EventRecord}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const [{isStandalone}] = useContext(ActiveEventContext)
  const {communityId = '', eventId = ''} = event
  const {accountStatus, isKnown} = useLinkedStripeAccount(communityId)
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const publish = usePublishDraft(event)
  const {t} = useTranslation()
  const [isLinkDialogOpen, openLinkDialog, closeLinkDialog] = useZorviDialogState()
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const isOver = useClock(now => HasEventEnded(event, now))
  const [isBusy, setIsBusy] = useState(false)
  const [mode, setMode] = useState<EventNotificationMode>(
    isStandalone ? EventNotificationMode.RSVPED_ONLY : EventNotificationMode.ALL_MEMBERS,
  )

  const save = async () => {
    setIsBusy(true)
    try {
      await publish(isOver ? EventNotificationMode.SILENT : mode)
      closeMenu()
    } catch (error) {
      logger.logError(error, 'publishing draft', {eventId})
      setAlert(explainSaveFailure(error))
    }
    setIsBusy(false)
  }
  return (
    <View ref={bar} style={[styles.bar, {paddingBottom: bottom + 8}]}>
      <NewZorviButton
        label={t('events:editDraft')}
        mode="outlined"
        onPress={() => navigation.goToEvent_Edit({communityId, eventId})}
        size="large"
        testID={TestId.Event_EditDraft}
      />
      <NewZorviButton
        label={t('shared:publish')}
        onPress={() => {
          const needsBankAccount = requiresBankLinkToPublish({
            event,
            stripeAccountStatus: accountStatus,
          })
          if (isKnown && needsBankAccount) openLinkDialog()
          else openMenu()
        }}
        size="large"
        testID={TestId.Event_PublishDraft}
      />
      {!isStandalone && (
        <LinkBankAccountDialog
          communityId={communityId}
          onDismiss={closeLinkDialog}
          resolveOAuthMetadata={async () => ({communityId, eventId, type: 'resume-draft'})}
          visible={isLinkDialogOpen}
        />
      )}
      <EditEventNoticationOptionsMenu
        busy={isBusy}
        isOver={isOver}
        isStandalone={isStandalone}
        notificationMode={mode}
        onChangeNotificationMode={setMode}
        onDismiss={closeMenu}
        onSave={() => void save()}
        visible={isMenuOpen}
      />
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    gap: 8,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: 8,
  },
})
