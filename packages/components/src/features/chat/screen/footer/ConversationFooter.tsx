import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {THREAD_TYPE_ANNOUNCEMENT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {JoinArea} from './JoinArea'

/** The text input for users who may write. Others see a button to join, or a note in announcements. */
export function ConversationFooter({children}: {children: ReactNode}) {
  const {t} = useTranslation()
  const {isAdmin, joined, threadType} = useContext(ChatScreenContext)
  if (threadType === THREAD_TYPE_ANNOUNCEMENT) {
    if (isAdmin) return children
    return (
      <View style={styles.notice}>
        <ZorviTypography align="center" color={NewPalette.grey[500]}>
          {t('topics:onlyAdminCanSend')}
        </ZorviTypography>
      </View>
    )
  }
  if (ThreadTypeUtils.IsPrivate(threadType) || joined) return children
  return joined === false && <JoinArea />
}

const styles = StyleSheet.create({
  notice: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    margin: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
})
