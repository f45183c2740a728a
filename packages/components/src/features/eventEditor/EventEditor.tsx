import {type ComponentRef, useContext, useEffect, useRef, useState} from 'react'
import {type ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import type {EventRecord} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useDelayedIndicator} from '@/ui/buttons/useDelayedIndicator'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {KeyboardBar} from '@/ui/keyboard/keyboardViews'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DeleteDraft} from './DeleteDraft'
import {EditEvent} from './EditEvent'
import {EditEventNoticationOptionsMenu} from './EditEventNoticationOptionsMenu'
import {EventDiscountIntroduction} from './EventDiscountIntroduction'
import {type EventForm, isOver} from './eventForm'
import {
  type BankLinkDismissal,
  LinkBankAccountDialog,
  type OAuthResumeDirective,
  requiresBankLinkToPublish,
} from './payments/LinkBankAccountDialog'
import {PersonalEventEducationDialog} from './PersonalEventEducationDialog'
import {useEventEditing} from './useEventEditing'

export type EventEditorProps = {
  /** The day selected in the calendar; 0 if none. */
  dateTimestamp: number
  event: EventRecord | null
  isDuplicating: boolean
  /** Called when a new event has been saved as a draft, which the editor then edits. */
  onDraft: (eventId: string) => void
}

const {ALL_MEMBERS, SILENT} = EventNotificationMode

/** The event form with its header, save buttons and dialogs. */
export function EventEditor({dateTimestamp, event, isDuplicating, onDraft}: EventEditorProps) {
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {accountStatus, isKnown} = useLinkedStripeAccount(communityId)
  const runAfterNextRender = useAfterNextRender()
  const continueWhenFocused = useContinueWhenFocused()
  const {t} = useTranslation()
  const isPersonal = communityId === ''
  const isNew = !event || isDuplicating
  const [mode, setMode] = useState<EventNotificationMode>(
    isNew && !isPersonal ? ALL_MEMBERS : SILENT,
  )
  const [movesFollowingDates, setMovesFollowingDates] = useState(false)
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const [isLinkDialogOpen, openLinkDialog, closeLinkDialog] = useZorviDialogState()

  const scrollView = useRef<ComponentRef<typeof ScrollView>>(null)
  const fieldOffsets = useRef<Partial<Record<keyof EventForm, number>>>({})
  const editing = useEventEditing({
    dateTimestamp,
    event,
    isDuplicating,
    movesFollowingDates,
    notificationMode: mode,
    showField: field =>
      scrollView.current?.scrollTo({
        animated: !Motion.isReduced(),
        y: fieldOffsets.current[field] ?? 0,
      }),
  })
  const {prepareSave, edited, guard, hasChanges, isBusy, save, setAlert, values} = editing
  const isLiveEdit = edited !== null && !edited.isDraft
  const isEventOver = useClock(now => isOver(values.times, edited, now))
  const canSave = hasChanges || isDuplicating

  useEffect(() => {
    if (isNew) void WarmUpFunction('events-createEvent', logger)
  }, [isNew, logger])

  const saveAndLeave = async () => {
    closeMenu()
    const saved = await save()
    // If another screen covers the editor, it closes on return: its next save would overwrite this event.
    if (saved) runAfterNextRender(() => continueWhenFocused(saved.leaveEditor))
  }
  const saveDraft = async () => {
    if (await prepareSave({isLive: false})) await saveAndLeave()
  }
  const publish = async () => {
    if (!(await prepareSave({isLive: true}))) return
    const wasPaid = isLiveEdit && IsPaidEvent(edited)
    const needsBankAccount =
      isKnown && requiresBankLinkToPublish({event: values, stripeAccountStatus: accountStatus})
    if (needsBankAccount && !wasPaid) openLinkDialog()
    // A new personal event has nobody to notify yet.
    else if (isPersonal && isNew && !isDuplicating && !isEventOver) await saveAndLeave()
    else openMenu()
  }

  /**
   * Saves a new event or a draft before the user leaves to link an account. Published events aren't saved.
   */
  const saveBeforeLinking = async (): Promise<OAuthResumeDirective | null> => {
    const toDirective = (eventId = '') => ({communityId, eventId, type: 'resume-draft' as const})
    if (edited && (isLiveEdit || !hasChanges)) return toDirective(edited.eventId)
    const saved = (await prepareSave({isLive: false})) ? await save() : null
    return saved && toDirective(saved.eventId)
  }
  const handleLinkDismissal = (dismissal?: BankLinkDismissal) => {
    closeLinkDialog()
    if (dismissal?.source === 'save-draft') void saveDraft()
    const {metadata} = dismissal ?? {}
    if (metadata && !isLiveEdit) onDraft(metadata.eventId)
  }

  const findTitle = () => {
    if (isDuplicating) return t('events:duplicateEvent')
    if (!edited) return t('events:newEvent')
    return edited.isDraft ? t('events:editDraft') : t('events:editEvent')
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard {...guard} onAsk={editing.stopWaiting} />
      <MobileHeader
        left={<BackButton testID={TestId.EditEvent_Back} />}
        maxWidth={StyleConstants.COLUMN}
        right={edited?.isDraft && <DeleteDraft event={edited} onDeleted={editing.resetChanges} />}
        title={findTitle()}
        underline
      />
      <ZorviScrollView
        contentContainerStyle={styles.content}
        hasBottomBar
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        ref={scrollView}
        testID={TestId.EditEvent_ScollView}
      >
        <ZorviContainer
          maxWidth={StyleConstants.COLUMN}
          style={[styles.form, isBusy && styles.locked]}
        >
          <EditEvent
            currency={editing.currency}
            edited={edited}
            isManualApproval={communityProfile?.newMemberApprovalPolicy === 'manual'}
            onCoverSource={editing.setCoverSource}
            onPendingCover={editing.trackCover}
            onFieldLayout={(field, top) => {
              fieldOffsets.current[field] = top
            }}
            resolveOAuthMetadata={async () => {
              const directive = await saveBeforeLinking()
              if (directive && !isLiveEdit) onDraft(directive.eventId)
              return directive
            }}
            setValue={editing.setValue}
            values={values}
          />
        </ZorviContainer>
      </ZorviScrollView>
      <SaveButtons
        canPublish={canSave || !!edited?.isDraft}
        canSaveDraft={canSave}
        isBusy={isBusy}
        isLiveEdit={isLiveEdit}
        onPublish={() => void publish()}
        onStopWaiting={editing.isWaiting ? editing.stopWaiting : undefined}
        onSaveDraft={() => void saveDraft()}
      />
      {isPersonal ? isNew && <PersonalEventEducationDialog /> : <EventDiscountIntroduction />}
      <ZorviAlert onDismiss={() => setAlert(null)} text={editing.alert} />
      {!isPersonal && (
        <LinkBankAccountDialog
          communityId={communityId}
          context="EditEvent"
          hasDraftChoice={!isLiveEdit}
          onDismiss={handleLinkDismissal}
          resolveOAuthMetadata={saveBeforeLinking}
          visible={isLinkDialogOpen}
        />
      )}
      <EditEventNoticationOptionsMenu
        isEdit={!isNew}
        isOver={isEventOver}
        isStandalone={isPersonal}
        movesFollowingDates={movesFollowingDates}
        notificationMode={mode}
        onChangeMovesFollowingDates={
          editing.movesRecurringDate ? setMovesFollowingDates : undefined
        }
        onChangeNotificationMode={setMode}
        onDismiss={closeMenu}
        onSave={() => void saveAndLeave()}
        visible={isMenuOpen}
      />
    </View>
  )
}

type SaveButtonsProps = {
  canPublish: boolean
  canSaveDraft: boolean
  isBusy: boolean
  isLiveEdit: boolean
  onPublish: () => void
  /** Only set while saving waits for the cover upload. */
  onStopWaiting?: () => void
  onSaveDraft: () => void
}

function SaveButtons(props: SaveButtonsProps) {
  const {canPublish, canSaveDraft, isBusy, isLiveEdit, onPublish, onSaveDraft, onStopWaiting} =
    props
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  return (
    <KeyboardBar ref={bar} style={[styles.bar, {paddingBottom: bottom + 8}]}>
      {onStopWaiting && <CoverUploadNotice onStop={onStopWaiting} />}
      <View style={styles.buttons}>
        {!isLiveEdit && (
          <NewZorviButton
            disabled={!canSaveDraft || isBusy}
            label={t('events:saveDraft')}
            mode="outlined"
            onPress={onSaveDraft}
            size="large"
            style={styles.button}
            testID={TestId.EditEvent_SaveAsDraft}
          />
        )}
        <NewZorviButton
          busy={isBusy}
          disabled={!canPublish}
          label={t(isLiveEdit ? 'shared:saveChanges' : 'shared:publish')}
          onPress={onPublish}
          size="large"
          style={styles.button}
          testID={TestId.EditEvent_Save}
        />
      </View>
    </KeyboardBar>
  )
}

/** In milliseconds. Most uploads finish earlier and need no message. */
const uploadNoticeDelay = 2000

function CoverUploadNotice({onStop}: {onStop: () => void}) {
  const {t} = useTranslation()
  const isVisible = useDelayedIndicator(true, {
    initialLoadingState: false,
    minimumDelayMs: uploadNoticeDelay,
  })
  return isVisible ? (
    <View style={styles.wait}>
      <ZorviTypography aria-live="polite" style={styles.waitText} variant="body2-regular">
        {t('events:coverUploading')}
      </ZorviTypography>
      <NewZorviButton label={t('shared:cancel')} mode="text" onPress={onStop} size="small" />
    </View>
  ) : null
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: NewPalette.bg,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    paddingTop: 8,
  },
  button: {flex: 1},
  buttons: {
    alignSelf: 'center',
    flexDirection: 'row',
    gap: 8,
    maxWidth: StyleConstants.COLUMN,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  content: {paddingBottom: StyleConstants.SPACING * 2, paddingTop: StyleConstants.SPACING},
  form: {paddingHorizontal: StyleConstants.SPACING},
  locked: {opacity: 0.5, pointerEvents: 'none'},
  wait: {
    ...ViewStyles.Row,
    alignSelf: 'center',
    maxWidth: StyleConstants.COLUMN,
    paddingBottom: 8,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  waitText: {flex: 1},
})
