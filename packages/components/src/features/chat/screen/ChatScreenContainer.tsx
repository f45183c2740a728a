import {useContext} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {KeyboardAvoidingView} from '@/ui/keyboard/keyboardViews'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useIsFrameDrawn} from '@/ui/layout/useIsFrameDrawn'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ChatHeader} from '../header/ChatHeader'
import {Chat, ChatFrame} from './Chat'

export function ChatScreenContainer() {
  const {top, bottom} = useSafeAreaInsets()
  const {threadId} = useContext(ChatScreenContext)
  const isFrameDrawn = useIsFrameDrawn()
  return (
    <View style={styles.screen}>
      <MobileHeader
        center={<ChatHeader />}
        left={<BackButton testID={TestId.Chat_Back} />}
        maxWidth="100%"
        underline
      />
      <KeyboardAvoidingView
        behavior="padding"
        keyboardVerticalOffset={
          Platform.OS === 'web' ? 0 : StyleConstants.MOBILE_HEADER_HEIGHT + top - bottom
        }
        style={[styles.chat, {paddingBottom: bottom}]}
      >
        {isFrameDrawn ? <Chat key={threadId} /> : <ChatFrame />}
      </KeyboardAvoidingView>
    </View>
  )
}

const styles = StyleSheet.create({
  chat: {flex: 1},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
