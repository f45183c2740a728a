import Users from 'lucide-react-native/icons/users'
import {memo} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import type {ThreadRecord} from '@/model/chat/chatRecords'
import {
  ChatSubType,
  THREAD_TYPE_ANNOUNCEMENT,
  THREAD_TYPE_COMMUNITY,
  THREAD_TYPE_DIRECT,
  THREAD_TYPE_GROUP,
  THREAD_TYPE_SUPPORT,
} from '@/model/chat/threadTypes'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {DirectChatImage} from './DirectChatImage'
import {getPlaceholderImageType} from './getPlaceholderImageType'
import {PlaceHolderImage} from './PlaceHolderImage'
import {useThreadImageState} from './useThreadImageState'

type ChatImageProps = {size: number; thread?: ThreadRecord}

/** The image of a conversation. */
export const ChatImage = memo(function ChatImage({size, thread = {}}: ChatImageProps) {
  const {threadId = '', threadType = ''} = thread
  return threadType === THREAD_TYPE_DIRECT || threadType === THREAD_TYPE_SUPPORT ? (
    <DirectChatImage size={size} threadId={threadId} threadType={threadType} />
  ) : (
    <GroupImage size={size} thread={thread} />
  )
})

/** Types of topics that show an icon instead of their members' photos. */
const findPlaceholderType = ({heroImageUrl, threadSubType = '', threadType}: ThreadRecord) => {
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) return 'announcement'
  if (heroImageUrl) return undefined
  if (threadType === THREAD_TYPE_COMMUNITY) return 'general'
  return threadSubType === ChatSubType.PRIVATE ? 'private' : undefined
}

function GroupImage({size, thread}: Required<ChatImageProps>) {
  const pictures = useThreadImageState(thread)
  const {threadSubType = '', threadType = ''} = thread
  const defaultType = getPlaceholderImageType(threadSubType, threadType)
  const placeholderType =
    findPlaceholderType(thread) ?? (pictures.length > 0 ? 'unknown' : defaultType)
  const isRound = threadType === THREAD_TYPE_GROUP
  const frame = {borderRadius: isRound ? size : StyleConstants.ROUNDNESS, height: size, width: size}

  if (placeholderType !== 'unknown') {
    return (
      <View style={[styles.clipped, frame]}>
        <PlaceHolderImage size={size} type={placeholderType} />
      </View>
    )
  }
  if (pictures.length === 0) {
    return (
      <View style={[styles.empty, frame]}>
        <Users color={NewPalette.fg} size={size * 0.65} />
      </View>
    )
  }
  if (pictures.length === 1) return <Picture frame={frame} uri={pictures[0]} />
  const share = pictures.length === 2 ? 0.66 : 0.6
  const side = size * share
  return (
    <View style={{height: size, width: size}}>
      {pictures.map((uri, index) => (
        <Picture
          frame={{
            borderRadius: side,
            height: side,
            left: ((size - side) * index) / (pictures.length - 1),
            position: 'absolute',
            width: side,
            ...(isAtTop(index, pictures.length) ? {top: 0} : {bottom: 0}),
          }}
          key={uri}
          uri={uri}
        />
      ))}
    </View>
  )
}

/** Two photos form a diagonal; of three, the middle one is higher. */
const isAtTop = (index: number, count: number) => index === 1 && count > 1

function Picture({frame, uri}: {frame: ViewStyle & {width: number}; uri?: string}) {
  const pixels = frame.width * 3
  return (
    <View style={[styles.clipped, styles.picture, frame]}>
      <ZorviImage resizeHeight={pixels} resizeWidth={pixels} style={styles.filling} uri={uri} />
    </View>
  )
}

const styles = StyleSheet.create({
  clipped: {overflow: 'hidden'},
  empty: {alignItems: 'center', backgroundColor: NewPalette.grey[100], justifyContent: 'center'},
  filling: {height: '100%', width: '100%'},
  picture: {borderColor: NewPalette.bg, borderWidth: 1},
})
