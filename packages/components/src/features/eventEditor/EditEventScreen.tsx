import {useRoute} from '@react-navigation/native'
import {type ComponentRef, useContext, useEffect, useRef, useState} from 'react'
import {type ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {LeaveGuard} from '../../ui/forms/LeaveGuard'
import {useRecordForm} from '../../ui/forms/useRecordForm'
import {BackButton} from '../../ui/layout/BackButton'
import {useBottomBar} from '../../ui/layout/bottomBars'
import {LoadingScreen} from '../../ui/layout/LoadingScreen'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {RetryNote} from '../../ui/layout/RetryNote'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {ZorviContainer} from '../../ui/layout/ZorviContainer'
import {ZorviScrollView} from '../../ui/layout/ZorviScrollView'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useShowSnackbar} from '../../ui/overlays/useShowSnackbar'
import {useZorviDialogState} from '../../ui/overlays/useZorviDialogState'
import {ZorviAlert} from '../../ui/overlays/ZorviAlert'
import {TestId} from '../../ui/testIds/TestId'
import {useTranslation} from '../../ui/translations/useTranslation'
import {randomUuid} from '../analytics/randomUuid'
import {useLoggingService} from '../analytics/LoggingContext'
import {selectActiveUserId} from '../auth/authSelectors'
import {DeleteDialog} from '../content/DeleteDialog'
import {FirebaseFunctionsCallable} from '../data/FirebaseFunctionsCallable'
import {WarmUpFunction} from '../data/WarmUpFunction'
import type {EventRecord} from '../events/eventRecords'
import {IsPaidEvent} from '../events/rules/eventPrices'
import {useEventQuery} from '../events/queries/useEventQuery'
import {CommunityContext, CommunityContextProvider} from '../groups/CommunityContext'
import type {RouteOf} from '../navigation/screenTable'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {useLinkedStripeAccount} from '../payments/account/useLinkedStripeAccount'
import {useAppDispatch} from '../store/useAppDispatch'
import type {CoverWork, ImageSrcType} from './cover/EventCover'
import {EditEvent} from './EditEvent'
import {EditEventNoticationOptionsMenu} from './EditEventNoticationOptionsMenu'
import {type EventForm, findComplaint, toEventForm} from './eventForm'
import {EventDiscountIntroduction} from './EventDiscountIntroduction'
import {EventNotificationMode} from './EventNotificationMode'
import {PersonalEventEducationDialog} from './PersonalEventEducationDialog'
import {useSaveEvent} from './useSaveEvent'

/** Plans a new event, copies one, or changes one that stands. */
export function EditEventScreen() {
  const route = useRoute<RouteOf<'EditEventScreen'>>()
  const {communityId = '', dateTimestamp, eventId = '', isDuplicating = false} = route.params ?? {}
  const {data, isError, isFetching, refetch} = useEventQuery(eventId)
  const event = data?.event ?? null
  const groupId = event ? (event.communityId ?? '') : communityId
  return (
    <CommunityContextProvider communityId={groupId}>
      <WaitingEditor
        dateTimestamp={Number(dateTimestamp) || 0}
        event={event}
        isDuplicating={isDuplicating}
        isMissing={eventId !== '' && !event}
        key={eventId}
        onRetry={isError && !isFetching ? () => void refetch() : undefined}
      />
    </CommunityContextProvider>
  )
}

type EditorProps = {dateTimestamp: number; event: EventRecord | null; isDuplicating: boolean}

/** What a new event proposes comes from its group: the form waits for it, and then stays. */
function WaitingEditor({
  isMissing,
  onRetry,
  ...editor
}: EditorProps & {isMissing: boolean; onRetry?: () => void}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const isReady = !isMissing && (!communityId || communityProfile !== null)
  if (isReady) return <EventEditor {...editor} />
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton testID={TestId.EditEvent_Back} />} />
      {onRetry ? <RetryNote onRetry={onRetry} /> : <LoadingScreen />}
    </View>
  )
}

const titleOf = (edited: EventRecord | null, isDuplicating: boolean, draftTitle: string) => {
  if (isDuplicating) return 'Duplicate Event'
  if (!edited) return 'New Event'
  return edited.isDraft ? draftTitle : 'Edit Event'
}

function EventEditor({dateTimestamp, event, isDuplicating}: EditorProps) {
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const {account} = useLinkedStripeAccount()
  const bar = useBottomBar()
  const {bottom} = useSafeAreaInsets()
  const {t} = useTranslation()
  const currency = communityProfile?.presentmentCurrency || 'usd'
  const edited = isDuplicating ? null : event
  const isLiveEdit = edited !== null && !edited.isDraft
  const isPersonal = communityId === ''
  const isManualApproval = communityProfile?.newMemberApprovalPolicy === 'manual'

  const [newTypeId] = useState(randomUuid)
  const source = {
    communityProfile,
    dateTimestamp,
    event,
    isDuplicating,
    isManualApproval,
    newTypeId,
    userId,
  }
  const [proposal] = useState(() => toEventForm(source))
  const save = useSaveEvent({
    communityId,
    currency,
    edited,
    sourceId: isDuplicating ? (event?.eventId ?? '') : '',
  })
  const [mode, setMode] = useState<EventNotificationMode>(
    edited || isPersonal ? EventNotificationMode.SILENT : EventNotificationMode.ALL_MEMBERS,
  )
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isAsking, ask, closeMenu] = useZorviDialogState()
  const [coverWork, setCoverWork] = useState<CoverWork>(null)
  const coverSource = useRef<ImageSrcType>(event?.image ? 'unchanged' : 'none')
  const [isWaiting, setIsWaiting] = useState(false)
  const task = useRef({image: undefined as string | undefined, isLive: false})
  const scrollView = useRef<ComponentRef<typeof ScrollView>>(null)
  const places = useRef<Partial<Record<keyof EventForm, number>>>({})
  const showField = (field: keyof EventForm) =>
    scrollView.current?.scrollTo({animated: true, y: places.current[field] ?? 0})
  const goOn = useRef<() => void>(() => undefined)

  useEffect(() => {
    if (!edited) void WarmUpFunction('events-createEvent', logger)
  }, [edited, logger])

  const form = useRecordForm<EventForm>({
    onRefused: () =>
      setAlert([t('shared:genericErrorShort'), t('shared:tryAgainOrContactSupport')]),
    record: edited ? toEventForm(source) : proposal,
    save: async changes => {
      if (!form.values) return
      try {
        goOn.current = await save({
          ...task.current,
          changes,
          imageSrcType: coverSource.current,
          notificationMode: mode,
          values: form.values,
        })
      } catch (error) {
        // The record itself may hold somebody's address.
        logger.logError(error, 'error saving event', {eventId: edited?.eventId ?? ''})
        throw error
      }
    },
  })
  const {forgetChanges, hasChanges, isSaving, submit, values = proposal} = form
  const canSave = hasChanges || isDuplicating

  const send = async () => {
    closeMenu()
    if (!(await submit())) return
    forgetChanges()
    // Once nothing asks about unsaved changes any more.
    setTimeout(() => goOn.current(), 0)
  }

  /** An upload is over when it ends, however it does. */
  const followCover = (work: CoverWork) => {
    if (!(work instanceof Promise)) {
      setCoverWork(work)
      return
    }
    const upload = work.catch(() => ({success: false as const}))
    setCoverWork(upload)
    void upload.then(() => setCoverWork(current => (current === upload ? null : current)))
  }

  /** Answers whether the event can be stored as it is. */
  const check = async (isLive: boolean) => {
    task.current = {image: undefined, isLive}
    if (coverWork === 'generating') {
      setAlert([t('events:imageProcessingErrorTitle'), t('events:imageProcessingErrorBody')])
      showField('image')
      return false
    }
    if (coverWork) {
      setIsWaiting(true)
      const result = await coverWork
      setIsWaiting(false)
      if (!result.success) {
        setAlert([t('shared:genericErrorShort'), t('shared:tryAgainOrContactSupport')])
        return false
      }
      task.current.image = result.downloadUrl
    }
    const complaint = findComplaint({currency, edited, values})
    if (complaint) {
      setAlert([complaint.title, complaint.body])
      showField(complaint.field)
      return false
    }
    if (isLive && !isLiveEdit && IsPaidEvent(values) && !account) {
      setAlert([t('events:missingStripeAccount'), t('events:missingStripeAccountBody')])
      return false
    }
    return true
  }
  const saveDraft = async () => {
    if (await check(false)) await send()
  }
  const publish = async () => {
    if (!(await check(true))) return
    // Nobody knows yet of a new personal event.
    if (isPersonal && !edited) await send()
    else ask()
  }
  const isBusy = isSaving || isWaiting

  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard isArmed={hasChanges && !isSaving} />
      <MobileHeader
        left={<BackButton testID={TestId.EditEvent_Back} />}
        right={edited?.isDraft && <DeleteDraft event={edited} onDeleted={forgetChanges} />}
        title={titleOf(edited, isDuplicating, t('events:editDraft'))}
      />
      <ZorviScrollView
        contentContainerStyle={styles.content}
        keyboardOffset={250}
        keyboardShouldPersistTaps="handled"
        ref={scrollView}
        testID={TestId.EditEvent_ScollView}
      >
        <ZorviContainer maxWidth={500} style={[styles.form, isSaving && styles.locked]}>
          <EditEvent
            currency={currency}
            edited={edited}
            isManualApproval={isManualApproval}
            onPlace={(field, top) => {
              places.current[field] = top
            }}
            onCoverSource={source => {
              coverSource.current = source
            }}
            onCoverWork={followCover}
            setValue={form.setValue}
            values={values}
          />
        </ZorviContainer>
      </ZorviScrollView>
      <View ref={bar} style={[styles.bar, {paddingBottom: bottom + 8}]}>
        {!isLiveEdit && (
          <NewZorviButton
            disabled={!canSave || isBusy}
            label={t('events:saveDraft')}
            mode="outlined"
            onPress={() => void saveDraft()}
            size="large"
            style={styles.button}
            testID={TestId.EditEvent_SaveAsDraft}
          />
        )}
        <NewZorviButton
          busy={isBusy}
          disabled={!canSave && !edited?.isDraft}
          label={t(isLiveEdit ? 'shared:saveChanges' : 'shared:publish')}
          onPress={() => void publish()}
          size="large"
          style={styles.button}
          testID={TestId.EditEvent_Save}
        />
      </View>
      {isPersonal ? !edited && <PersonalEventEducationDialog /> : <EventDiscountIntroduction />}
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
      <EditEventNoticationOptionsMenu
        isEdit={edited !== null}
        isStandalone={isPersonal}
        notificationMode={mode}
        onChangeNotificationMode={setMode}
        onDismiss={closeMenu}
        onSave={() => void send()}
        visible={isAsking}
      />
    </View>
  )
}

function DeleteDraft({event, onDeleted}: {event: EventRecord; onDeleted: () => void}) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [isAsking, ask, close] = useZorviDialogState()
  const [isBusy, setIsBusy] = useState(false)
  const {communityId = '', eventId = ''} = event

  const deleteDraft = async () => {
    setIsBusy(true)
    try {
      const payload = {communityId, eventId}
      await FirebaseFunctionsCallable({logger, name: 'events-deleteDraftEvent', payload})
      close()
      onDeleted()
      setTimeout(() => {
        if (communityId) dispatch(navigation.goToGroup_Events(communityId))
        else navigation.goToMyEventsScreen()
      }, 0)
    } catch (error) {
      logger.logError(error, 'error deleting draft event', {eventId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
    setIsBusy(false)
  }
  return (
    <>
      <NewZorviButton
        color={NewPalette.error.base}
        label={t('events:deleteDraft')}
        mode="text"
        onPress={ask}
        size="small"
        testID={TestId.EditEvent_DeleteDraft}
      />
      <DeleteDialog
        body={event.name ?? ''}
        isBusy={isBusy}
        label={t('shared:delete')}
        onConfirm={() => void deleteDraft()}
        onDismiss={close}
        testID={TestId.EditEvent_DeleteDraft_Confirm}
        title={t('events:deleteOrNot')}
        visible={isAsking}
      />
    </>
  )
}

const styles = StyleSheet.create({
  bar: {
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    flexDirection: 'row',
    gap: 8,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: 8,
  },
  button: {flex: 1},
  content: {paddingBottom: StyleConstants.SPACING * 2, paddingTop: StyleConstants.SPACING},
  form: {paddingHorizontal: StyleConstants.SPACING},
  locked: {opacity: 0.5, pointerEvents: 'none'},
})
