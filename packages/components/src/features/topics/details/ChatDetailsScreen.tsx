import {useRoute} from '@react-navigation/native'
import {useContext, useEffect} from 'react'
import {View} from 'react-native'
import {ChatScreenContextProvider} from '@/features/chat/screen/ChatScreenContextProvider'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP} from '@/model/chat/threadsActions'
import {THREAD_TYPE_COMMUNITY, THREAD_TYPE_COMMUNITY_V2} from '@/model/chat/threadTypes'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {EditPrivateChat} from './EditPrivateChat'
import {ThreadGate} from './ThreadGate'
import {TopicDetails} from './TopicDetails'
import {useThreadMembersListener} from './useThreadMembersListener'

/** The members and settings of a conversation. */
export function ChatDetailsScreen() {
  const {t} = useTranslation()
  const {threadId} = useRoute<RouteOf<'ChatDetailsScreen'>>().params
  return (
    <ChatScreenContextProvider threadId={threadId}>
      <View style={SharedStyles.screenContainer}>
        <ThreadGate title={t('topics:chatSettings')}>
          <ChatDetails />
        </ThreadGate>
      </View>
    </ChatScreenContextProvider>
  )
}

function ChatDetails() {
  const dispatch = useAppDispatch()
  const {threadId, threadType} = useContext(ChatScreenContext)
  useThreadMembersListener()
  useEffect(() => {
    void getServerTimestamp().then(timestamp =>
      dispatch(ACTION_UPDATE_THREAD_INFO_LAST_VIEWED_TIMESTAMP({threadId, timestamp})),
    )
  }, [dispatch, threadId])
  const isTopic = threadType === THREAD_TYPE_COMMUNITY || threadType === THREAD_TYPE_COMMUNITY_V2
  return isTopic ? <TopicDetails /> : <EditPrivateChat />
}
