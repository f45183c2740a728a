import {useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserFullName} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseCreateDirectChat} from '@/model/chat/conversations'
import {AllUserIdToDirectChatIdsSelector} from '@/model/chat/threadsSelectors'
import {refusalKey} from '@/model/data/calls/refusals'
import {useDirectChatLookup} from '@/model/members/profile/useDirectChatLookup'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {NewZorviButton, type NewZorviButtonProps} from '@/ui/buttons/NewZorviButton'
import {useDemo} from '@/ui/demo/DemoContext'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {TestId} from '@/ui/testIds/TestId'
import {NameIsRequiredDialog} from '../../NameIsRequiredDialog'

type SendMessageButtonProps = Pick<NewZorviButtonProps, 'IconLeft' | 'label' | 'mode' | 'size'> & {
  memberId: string
  onNavigate: (threadId: string) => void
  testID?: string
}

/** Opens the direct chat with a user, and creates it on the first press. */
export function SendMessageButton({
  memberId,
  mode = 'outlined',
  onNavigate,
  size = 'small',
  testID = TestId.UserProfile_Chat,
  ...buttonProps
}: SendMessageButtonProps) {
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const continueWhenFocused = useContinueWhenFocused()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const activeUserId = useSelector(selectActiveUserId)
  const fullName = useSelector(selectActiveUserFullName)
  const threadId = useSelector(AllUserIdToDirectChatIdsSelector)[memberId]
  const isLookupLoaded = useDirectChatLookup()
  const [isBusy, setIsBusy] = useState(false)
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isNameMissing, showNameMissing, hideNameMissing] = useZorviDialogState()

  const openChat = async () => {
    if (isDemo) showFeatureDisabledAlert()
    else if (!fullName) showNameMissing()
    else if (threadId) onNavigate(threadId)
    else {
      const newThreadId = await dispatch(FirebaseCreateDirectChat([memberId], logger))
      setTimeout(() => continueWhenFocused(() => onNavigate(newThreadId)), 100)
    }
  }
  const press = async () => {
    setIsBusy(true)
    logger.logEvent(AnalyticsEvent.PROFILE_SEND_MESSAGE)
    try {
      await openChat()
    } catch (error) {
      logger.logError(error, 'Error while creating direct chat')
      setAlert([t('shared:genericErrorShort'), t(refusalKey(error) ?? 'members:chatFailedBody')])
    }
    // Stays disabled until the chat has opened: a second press would open it twice.
    setTimeout(() => setIsBusy(false), 2000)
  }

  return (
    <>
      <NewZorviButton
        {...buttonProps}
        busy={isBusy}
        disabled={!isLookupLoaded || !activeUserId}
        mode={mode}
        onPress={press}
        size={size}
        testID={testID}
      />
      <NameIsRequiredDialog context="chat" onDismiss={hideNameMissing} visible={isNameMissing} />
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
    </>
  )
}
