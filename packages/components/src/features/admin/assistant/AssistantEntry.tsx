import {Pressable, StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {Message} from '@/features/chat/bubbles/Message'
import {MessageBio} from '@/features/chat/bubbles/MessageBio'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserFullName} from '@/model/auth/settings/userSettingsSelectors'
import {THREAD_TYPE_COMMUNITY} from '@/model/chat/threadTypes'
import {SendState} from '@/model/store/sendState'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {logoWidth, ZorviLogo} from '@/ui/branding/ZorviLogo'
import {NewPalette} from '@/ui/look/palette'
import type {GroupAssistantMessage} from './GroupAssistantMessage'

type AssistantEntryProps = {
  entry: GroupAssistantMessage
  /** Called when the user presses outside the bubble. */
  onPressOutside: () => void
  onSelect?: () => void
  sendState?: SendState
}

/** A question by the user, or an answer by the assistant. */
export function AssistantEntry({entry, onPressOutside, onSelect, sendState}: AssistantEntryProps) {
  const {t} = useTranslation()
  const ownName = useSelector(selectActiveUserFullName)
  const ownId = useSelector(selectActiveUserId)
  const {content = '', createdAt, hidden, role, userId = ''} = entry
  if (hidden) return null

  const isOwn = role === 'user'
  const isAnswer = role === 'assistant' && sendState !== SendState.STARTED
  return (
    <Pressable accessible={false} onPress={onPressOutside} style={styles.entry} tabIndex={-1}>
      <MessageBio
        ImageComponent={
          isOwn ? undefined : <ZorviLogo color={NewPalette.primary.base} scale={30 / logoWidth} />
        }
        isUser={isOwn}
        threadType={THREAD_TYPE_COMMUNITY}
        userFullName={userId === ownId ? ownName : t('shared:coleader')}
        userId={userId}
      />
      <Message
        caption={isAnswer ? t('groupSearch:messageCaption') : undefined}
        isUser={isOwn}
        message={{content, createdAt}}
        onLongPress={onSelect}
        onPress={onSelect}
        sendState={sendState}
        useMarkdown={!isOwn}
      />
    </Pressable>
  )
}

/** Placeholder while the assistant is answering. */
export function PendingAnswer({onPressOutside}: {onPressOutside: () => void}) {
  const searching = {content: t('adminMetrics:searching'), role: 'assistant'} as const
  return (
    <AssistantEntry
      entry={searching}
      onPressOutside={onPressOutside}
      sendState={SendState.STARTED}
    />
  )
}

const styles = StyleSheet.create({
  entry: {cursor: 'auto', paddingHorizontal: 10, paddingVertical: 8},
})
