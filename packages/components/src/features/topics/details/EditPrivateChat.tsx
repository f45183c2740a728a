import LogOut from 'lucide-react-native/icons/log-out'
import UserPlus from 'lucide-react-native/icons/user-plus'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {FirebaseUpdateGroupChat} from '@/model/chat/conversations'
import {
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
  ThreadTypeUtils,
} from '@/model/chat/threadTypes'
import {refusalKey} from '@/model/data/calls/refusals'
import {isNameTooShort} from '@/model/groups/nameRules'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {useUploadStatus} from '../useUploadStatus'
import {ChatMembers} from './ChatMembers'
import {LeaveChatAlert} from './LeaveChatAlert'
import {NewMessagesSwitch} from './NotificationSwitches'

type ChatAppearance = {imageUrl: string; name: string}

/** An unnamed chat shows its members' names, which may change during editing: that is no conflict. */
const merges = {name: (_base: string, own: string) => own}

/** The form of a group chat. `alert` contains the texts of an error. */
const useChatForm = () => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const {thread, threadId, threadType} = useContext(ChatScreenContext)
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const upload = useUploadStatus()
  const {heroImageUrl = '', name = ''} = thread ?? {}

  const save = async (changes: Partial<ChatAppearance>) => {
    const chatName = changes.name?.trim()
    logger.logEvent(AnalyticsEvent.CHAT_EDIT_SUBMIT, {
      changedImage: changes.imageUrl !== undefined,
      changedName: changes.name !== undefined,
      changedNotes: false,
      threadId,
      threadType,
    })
    await FirebaseUpdateGroupChat({
      asRead: {chatImageUrl: heroImageUrl, chatName: name},
      chatImageUrl: changes.imageUrl,
      chatName: chatName === name ? undefined : chatName,
      logger,
      threadId,
      threadType,
    })
  }
  const form = useRecordForm<ChatAppearance>({
    merges,
    onSaveError: error => {
      logger.logError(error, 'saving a chat failed', {threadId})
      const refusal = refusalKey(error)
      setAlert(
        refusal ? [t('shared:genericErrorShort'), t(refusal)] : [t('shared:genericError'), ' '],
      )
    },
    record: {imageUrl: heroImageUrl, name},
    save,
  })
  const submit = async () => {
    const {name: newName} = form.changes
    Keyboard.dismiss()
    if (upload.isUploading) setAlert([t('topics:imageError'), t('shared:waitAndTryAgain')])
    else if (newName !== undefined && isNameTooShort(newName)) {
      setAlert([t('topics:nameError'), t('topics:nameErrorBody')])
    } else if (await form.submit()) closeScreen()
  }
  return {...form, alert, closeAlert: () => setAlert(null), submit, upload}
}

/** The settings of a conversation that isn't a topic: name, image, notifications and members. */
export function EditPrivateChat() {
  const {t} = useTranslation()
  const {threadType} = useContext(ChatScreenContext)
  const form = useChatForm()
  return (
    <>
      <LeaveGuard
        {...form.guard}
        hasUnsavedChanges={form.guard.hasUnsavedChanges || form.upload.isUploading}
      />
      <MobileHeader
        left={<BackButton />}
        right={
          <ConfirmButton
            onPress={() => void form.submit()}
            showActivityIndicator={form.isSaving}
            testID="ChatDetails_Save"
            visible={form.guard.hasUnsavedChanges}
          />
        }
        title={t('topics:chatSettings')}
        underline
      />
      <DropShadowScrollView contentContainerStyle={styles.scroll}>
        <ZorviContainer maxWidth="xs" style={styles.content}>
          {threadType === THREAD_TYPE_GROUP && (
            <>
              <ChatAppearanceFields form={form} />
              <HorizontalSeparator size={0} />
            </>
          )}
          <NewMessagesSwitch />
          {threadType !== THREAD_TYPE_ANNOUNCEMENT && <ChatPeople />}
        </ZorviContainer>
      </DropShadowScrollView>
      <ZorviAlert onDismiss={form.closeAlert} text={form.alert} />
    </>
  )
}

function ChatAppearanceFields({form}: {form: ReturnType<typeof useChatForm>}) {
  const {t} = useTranslation()
  const {threadId} = useContext(ChatScreenContext)
  const {setValue, upload, values} = form
  return (
    <>
      <View style={styles.picture}>
        <EditableImage
          aspectRatio={1}
          cropShape="circle"
          imageUri={values?.imageUrl}
          onRemove={() => setValue('imageUrl', '')}
          onUploadComplete={(_, result) => {
            if (result.success) setValue('imageUrl', result.downloadUrl)
          }}
          onUploadStart={upload.onUploadStart}
          storagePath={`privateChats/photos/${threadId}`}
        />
      </View>
      <NewZorviTextInput
        autoCapitalize="sentences"
        label={t('topics:chatName')}
        onChangeText={name => setValue('name', name)}
        testID="ChatDetails_Name"
        value={values?.name}
      />
    </>
  )
}

function ChatPeople() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const {joined = false, thread, threadId, threadType} = useContext(ChatScreenContext)
  const [isLeaving, askToLeave, stopLeaving] = useZorviDialogState()
  const canLeave =
    threadType !== THREAD_TYPE_SUPPORT && (joined || ThreadTypeUtils.IsPrivate(threadType))
  return (
    <>
      <HorizontalSeparator size={0} />
      {canLeave && (
        <ZorviTextListItem
          Icon={LogOut}
          chevron={false}
          onPress={askToLeave}
          testID="ChatDetails_Leave"
          title={t('topics:leaveChat')}
        />
      )}
      {threadType === THREAD_TYPE_GROUP && (
        <ZorviTextListItem
          Icon={UserPlus}
          chevron={false}
          onPress={() => navigation.goToDirectChats_AddMembers(threadId)}
          testID="ChatDetails_AddMembers"
          title={t('shared:addMembers')}
        />
      )}
      {threadType !== THREAD_TYPE_SUPPORT && <HorizontalSeparator size={0} />}
      <ChatMembers />
      <LeaveChatAlert
        onDismiss={stopLeaving}
        onLeave={navigation.leaveChat}
        thread={thread}
        visible={isLeaving}
      />
    </>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  picture: {alignSelf: 'center', minWidth: 200, width: '50%'},
  scroll: {paddingBottom: 4 * StyleConstants.SPACING},
})
