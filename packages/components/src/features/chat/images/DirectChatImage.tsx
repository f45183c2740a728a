import Pin from 'lucide-react-native/icons/pin'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  AllDirectChatIdToUserIdsSelector,
  selectPinnedSupportChats,
} from '@/model/chat/threadsSelectors'
import {THREAD_TYPE_DIRECT} from '@/model/chat/threadTypes'
import type {RootState} from '@/model/store/RootState'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import {logoWidth, ZorviLogo} from '@/ui/branding/ZorviLogo'
import {NewPalette} from '@/ui/look/palette'
import {Avatar} from '@/ui/people/Avatar'

type DirectChatImageProps = {size: number; threadId: string; threadType: string}

/** The other user's avatar, or the app's logo for support. */
export function DirectChatImage({size, threadId, threadType}: DirectChatImageProps) {
  const otherId = useSelector(
    (state: RootState) => AllDirectChatIdToUserIdsSelector(state)[threadId] ?? '',
  )
  const isPinned = useSelector(
    (state: RootState) => selectIsZorviAdmin(state) && threadId in selectPinnedSupportChats(state),
  )
  if (threadType === THREAD_TYPE_DIRECT) return <Avatar size={size} userId={otherId} />
  return (
    <View style={[styles.square, {height: size, width: size}]}>
      {isPinned ? (
        <Pin color={NewPalette.fg} size={36} />
      ) : (
        <ZorviLogo color={NewPalette.primary.base} scale={size / logoWidth} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({square: {alignItems: 'center', justifyContent: 'center'}})
