import type {ReactNode} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {NativeModal} from '@/ui/overlays/NativeModal'

type DialogWrapperProps = {children: ReactNode; onDismiss: () => void; visible: boolean}

/**
 * Opens the emoji picker so that the keyboard doesn't cover its search field; Android needs a full-screen
 * modal.
 */
export function DialogWrapper({children, onDismiss, visible}: DialogWrapperProps) {
  const {t} = useTranslation()
  if (Platform.OS === 'android') {
    return (
      <NativeModal onDismiss={onDismiss} visible={visible}>
        <BelowStatusBar>{children}</BelowStatusBar>
      </NativeModal>
    )
  }
  return (
    <NewZorviDialog
      accessibilityLabel={t('emoji:keyboard')}
      actions={null}
      containerStyle={styles.edgeToEdge}
      onDismiss={onDismiss}
      visible={visible}
    >
      {children}
    </NewZorviDialog>
  )
}

/** Android draws the modal behind the status bar. */
function BelowStatusBar({children}: {children: ReactNode}) {
  const {top} = useSafeAreaInsets()
  return <View style={{paddingTop: top}}>{children}</View>
}

const styles = StyleSheet.create({edgeToEdge: {margin: 0}})
