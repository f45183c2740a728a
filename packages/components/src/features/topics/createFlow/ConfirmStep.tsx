import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Message} from '@/features/chat/bubbles/Message'
import {MessageBio} from '@/features/chat/bubbles/MessageBio'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserFullName} from '@/model/auth/settings/userSettingsSelectors'
import {THREAD_TYPE_COMMUNITY} from '@/model/chat/threadTypes'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {isNameTooShort} from '@/model/groups/nameRules'
import {SendState} from '@/model/store/sendState'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {HoldWhileSaving} from '@/ui/flow/HoldWhileSaving'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {useFailureToast} from '@/ui/overlays/useFailureToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {TopicPictureSlot} from '../editor/TopicPictureSlot'
import {CreateTopicFlowContext, CreateTopicFlowSteps} from './CreateTopicFlowContext'
import {CreateTopicFlowNavContainer} from './CreateTopicFlowNavContainer'
import {usePostTopic} from './usePostTopic'
import {useTopicPicture} from './useTopicPicture'

export function ConfirmStep() {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {t} = useTranslation()
  const postTopic = usePostTopic()
  const showFailureToast = useFailureToast()
  const picture = useTopicPicture()
  const [{chatName, titlePending}] = useContext(CreateTopicFlowContext)
  const [isPosting, setIsPosting] = useState(false)
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  const [isNameShort, setIsNameShort] = useState(false)
  const isLongEnough = !isNameTooShort(chatName)
  if (isNameShort && isLongEnough) setIsNameShort(false)

  const post = async () => {
    if (!isLongEnough) return setIsNameShort(true)
    Keyboard.dismiss()
    setIsPosting(true)
    setHasSaveFailed(false)
    try {
      const topic = await postTopic()
      setIsPosting(false)
      await onNext(topic)
    } catch (error) {
      logger.logError(error, 'createTopic')
      showFailureToast(error)
      setIsPosting(false)
      setHasSaveFailed(true)
    }
  }
  return (
    <HoldWhileSaving isSaving={isPosting}>
      <CreateTopicFlowNavContainer
        busy={isPosting || picture.imagePending || titlePending}
        buttonLabel={t('topics:postTopic')}
        onNext={() => void post()}
        screen={CreateTopicFlowSteps.CONFIRM}
        testIdNext="CreateTopic_Post"
      >
        <LeaveGuard hasUnsavedChanges={hasSaveFailed} isSaving={isPosting} />
        <TitleFields isNameShort={isNameShort} picture={picture} />
        <MessagePreview />
      </CreateTopicFlowNavContainer>
    </HoldWhileSaving>
  )
}

type TitleFieldsProps = {isNameShort: boolean; picture: ReturnType<typeof useTopicPicture>}

function TitleFields({isNameShort, picture}: TitleFieldsProps) {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const [{chatImage, chatName, titlePending}, setDraft] = useContext(CreateTopicFlowContext)
  return (
    <View style={styles.field}>
      <ZorviTypography variant="body1-medium">{t('topics:addTitle')}</ZorviTypography>
      <View style={styles.row}>
        <TopicPictureSlot
          communityId={communityId}
          imageUri={chatImage}
          isBusy={picture.imagePending}
          onChange={picture.choose}
          onGenerate={picture.generate}
          onUploadStart={picture.onUploadStart}
          size={54}
        />
        <View style={styles.name}>
          <NewZorviTextInput
            accessibilityLabel={t('topics:topicName')}
            autoComplete="off"
            error={isNameShort && t('topics:createNameErrorTwo')}
            onChangeText={text =>
              setDraft(draft => ({...draft, chatName: text, titlePending: false}))
            }
            placeholder={
              titlePending ? t('topics:titleOnItsWay') : t('topics:topicNamePlaceholder')
            }
            returnKeyType="done"
            testID="CreateTopic_Title"
            value={titlePending ? '' : chatName}
          />
        </View>
      </View>
    </View>
  )
}

/** The first message as other members will see it. */
function MessagePreview() {
  const userId = useSelector(selectActiveUserId)
  const fullName = useSelector(selectActiveUserFullName)
  const [{message}] = useContext(CreateTopicFlowContext)
  const [createdAt] = useState(() => Date.now())
  if (!message.trim()) return null
  return (
    <View>
      <MessageBio
        isUser
        threadType={THREAD_TYPE_COMMUNITY}
        userFullName={fullName}
        userId={userId}
      />
      <Message
        isUser
        message={{content: message, createdAt, ownerId: userId}}
        sendState={SendState.SUCCESS}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  field: {gap: 8},
  name: {flex: 1},
  row: {flexDirection: 'row', gap: 8},
})
