import {type ReactNode, useContext} from 'react'
import {StyleSheet} from 'react-native'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {t} from '@/translations/translate'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Shows the children once the conversation has loaded; until then a loading, error or no-access state. */
export function ThreadGate({children, title}: {children: ReactNode; title: string}) {
  const {hasPermission, isLookupFailed, retryLookup, thread} = useContext(ChatScreenContext)
  if (hasPermission && thread) return children
  return (
    <>
      <MobileHeader left={<BackButton />} title={title} underline />
      {!hasPermission ? (
        <ZorviTypography align="center" style={styles.gone}>
          {t('chats:chatGone')}
        </ZorviTypography>
      ) : isLookupFailed ? (
        <RetryNote onRetry={retryLookup} />
      ) : (
        <LoadingScreen />
      )}
    </>
  )
}

const styles = StyleSheet.create({gone: {padding: 2 * StyleConstants.SPACING}})
