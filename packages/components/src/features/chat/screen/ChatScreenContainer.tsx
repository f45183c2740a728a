import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {AboveKeyboard} from '@/ui/keyboard/AboveKeyboard'
import {useIsHeaderInTheWay} from '@/ui/keyboard/keyboardViews'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {Spacer} from '@/ui/layout/Spacer'
import {useHasFirstFrame} from '@/ui/layout/useHasFirstFrame'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ChatHeader} from '../header/ChatHeader'
import {Chat, ChatFrame} from './Chat'

export function ChatScreenContainer() {
  const {threadId} = useContext(ChatScreenContext)
  const isFrameDrawn = useHasFirstFrame()
  const isHeaderInTheWay = useIsHeaderInTheWay()
  const {top} = useSafeAreaInsets()
  return (
    <View style={styles.screen}>
      {isHeaderInTheWay ? (
        <Spacer size={top} />
      ) : (
        <MobileHeader
          center={<ChatHeader />}
          left={<BackButton testID={TestId.Chat_Back} />}
          maxWidth="100%"
          underline
        />
      )}
      <AboveKeyboard>{isFrameDrawn ? <Chat key={threadId} /> : <ChatFrame />}</AboveKeyboard>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
