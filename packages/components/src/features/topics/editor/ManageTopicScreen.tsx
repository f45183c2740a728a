import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import {ChatScreenContextProvider} from '@/features/chat/screen/ChatScreenContextProvider'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useTranslation} from '@/translations/useTranslation'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ThreadGate} from '../details/ThreadGate'
import {EditChatContextProvider} from './EditChatContext'
import {ManageTopic} from './ManageTopic'

export function ManageTopicScreen() {
  const {t} = useTranslation()
  const {communityId, threadId} = useRoute<RouteOf<'ManageTopicScreen'>>().params
  return (
    <ChatScreenContextProvider communityId={communityId} threadId={threadId}>
      <View style={SharedStyles.screenContainer}>
        <ThreadGate title={t('topics:manageTopic')}>
          <EditChatContextProvider key={threadId} threadId={threadId}>
            <ManageTopic />
          </EditChatContextProvider>
        </ThreadGate>
      </View>
    </ChatScreenContextProvider>
  )
}
