import {useNavigation} from '@react-navigation/native'
import Trash from 'lucide-react-native/icons/trash'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {ManageMembers} from '@/features/members/picker/ManageMembers'
import {MemberAndRolePickerContext} from '@/features/members/picker/MemberAndRolePickerContext'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {THREAD_TYPE_COMMUNITY_V2} from '@/model/chat/threadTypes'
import {isNameTooShort} from '@/model/groups/nameRules'
import {useMembersListener as useGroupMembersListener} from '@/model/members/useGroupMembers'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useFailureToast} from '@/ui/overlays/useFailureToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DeleteConversationAlert} from '../details/DeleteConversationAlert'
import {useThreadMembersListener} from '../details/useThreadMembersListener'
import {useTopicRights} from '../details/useTopicRights'
import {useUploadStatus} from '../useUploadStatus'
import {EditChatContext} from './EditChatContext'
import {TopicPictureSlot} from './TopicPictureSlot'
import {TopicRolesField} from './TopicRolesField'
import {useSaveTopic} from './useSaveTopic'

type Status = 'chatTitleError' | 'idle' | 'failed' | 'submitted' | 'success'

/** The editor of an existing topic. */
export function ManageTopic() {
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const showFailureToast = useFailureToast()
  const {t} = useTranslation()
  const {communityId, thread = {}, threadId, threadType} = useContext(ChatScreenContext)
  const [{chatName}] = useContext(EditChatContext)
  const [status, setStatus] = useState<Status>('idle')
  const {canDelete, canEdit} = useTopicRights(thread)
  const accessNotice = usePermissionGate(communityId, canEdit)
  const {hasChanges, isReady, saveTopic} = useSaveTopic()
  const upload = useUploadStatus()
  useThreadMembersListener()

  const submit = async () => {
    logger.logEvent(AnalyticsEvent.SUBMIT_START)
    Keyboard.dismiss()
    if (isNameTooShort(chatName)) return setStatus('chatTitleError')
    setStatus('submitted')
    try {
      await saveTopic()
      setStatus('success')
      closeScreen()
    } catch (error) {
      logger.logError(error, 'manageTopic', {threadId})
      showFailureToast(error)
      setStatus('failed')
    }
  }
  const header = <MobileHeader left={<BackButton />} title={t('topics:manageTopic')} underline />
  if (accessNotice) {
    return (
      <>
        {header}
        {accessNotice}
      </>
    )
  }
  return (
    <>
      <LeaveGuard
        hasUnsavedChanges={
          status === 'failed' || ((hasChanges || upload.isUploading) && status !== 'success')
        }
        isSaving={status === 'submitted'}
      />
      {header}
      <ZorviScrollView
        contentContainerStyle={styles.scroll}
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
      >
        <ZorviContainer maxWidth="xs" style={styles.form}>
          <TopicAppearanceFields isNameShort={status === 'chatTitleError'} upload={upload} />
          {threadType === THREAD_TYPE_COMMUNITY_V2 && <TopicPeopleFields />}
          {canDelete && <DeleteTopic onDelete={() => setStatus('success')} />}
        </ZorviContainer>
      </ZorviScrollView>
      <StickyBottomView>
        <View style={styles.bar}>
          <NewZorviButton
            busy={status === 'submitted' || upload.isUploading || !isReady}
            label={t('shared:save')}
            onPress={() => void submit()}
            size="large"
            testID="ManageTopic_Save"
          />
        </View>
      </StickyBottomView>
    </>
  )
}

type AppearanceProps = {isNameShort: boolean; upload: ReturnType<typeof useUploadStatus>}

function TopicAppearanceFields({isNameShort, upload}: AppearanceProps) {
  const {t} = useTranslation()
  const {communityId, threadId} = useContext(ChatScreenContext)
  const [{chatDescription, chatImage, chatName}, change] = useContext(EditChatContext)
  return (
    <>
      <View style={styles.field}>
        <ZorviTypography variant="body1-medium">{t('topics:topicPhotoAndName')}</ZorviTypography>
        <View style={styles.row}>
          <TopicPictureSlot
            communityId={communityId}
            imageUri={chatImage}
            isBusy={upload.isUploading}
            onChange={imageUri => change(state => ({...state, chatImage: imageUri}))}
            onUploadStart={upload.onUploadStart}
            size={48}
            threadId={threadId}
          />
          <View style={styles.name}>
            <NewZorviTextInput
              accessibilityLabel={t('topics:topicName')}
              autoComplete="off"
              error={isNameShort && t('topics:createNameErrorTwo')}
              onChangeText={text => change(state => ({...state, chatName: text}))}
              placeholder={t('topics:topicNamePlaceholder')}
              returnKeyType="done"
              testID="ManageTopic_Name"
              value={chatName}
            />
          </View>
        </View>
      </View>
      <NewZorviTextInput
        label={t('topics:topicDescription')}
        multiline
        numberOfLines={3}
        onChangeText={text => change(state => ({...state, chatDescription: text}))}
        placeholder={t('topics:topicDescriptionPlaceholder')}
        testID="ManageTopic_Description"
        value={chatDescription}
      />
    </>
  )
}

function TopicPeopleFields() {
  const {communityId} = useContext(ChatScreenContext)
  const [{isPrivate, roleIds}, change] = useContext(EditChatContext)
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  // Names and photos come from the group's member records.
  useGroupMembersListener(communityId)
  return (
    <>
      {isPrivate && (
        <TopicRolesField
          onChange={chosenIds => change(state => ({...state, roleIds: chosenIds}))}
          roleIds={roleIds}
        />
      )}
      <ManageMembers
        memberType="threadModerator"
        members={userIds.threadModerator}
        showRemoveIcon={isPrivate}
      />
      <ManageMembers
        memberType="threadParticipant"
        members={userIds.threadParticipant}
        showRemoveIcon={isPrivate}
      />
    </>
  )
}

function DeleteTopic({onDelete}: {onDelete: () => void}) {
  const screen = useNavigation()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const {thread} = useContext(ChatScreenContext)
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  return (
    <>
      <NewZorviButton
        IconLeft={Trash}
        color={NewPalette.error.base}
        label={t('topics:deleteTopic')}
        mode="outlined"
        onPress={openDialog}
        size="large"
        testID="ManageTopic_Delete"
      />
      <DeleteConversationAlert
        onDelete={() => {
          onDelete()
          // After the render that turns off the warning about unsaved changes.
          setTimeout(() => {
            if (screen.isFocused()) navigation.goToTopics()
          }, 0)
        }}
        onDismiss={closeDialog}
        thread={thread}
        visible={isDialogOpen}
      />
    </>
  )
}

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  field: {gap: 8},
  form: {gap: 24, padding: StyleConstants.SPACING},
  name: {flex: 1},
  row: {flexDirection: 'row', gap: 8},
  scroll: {paddingBottom: 160},
})
