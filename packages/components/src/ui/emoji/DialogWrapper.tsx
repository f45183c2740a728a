import type {ReactNode} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {NativeModal} from '@/ui/overlays/NativeModal'

type DialogWrapperProps = {children: ReactNode; onDismiss: () => void; visible: boolean}

/** Keeps the picker's search field clear of the keyboard, each system in its own way. */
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

/** The window reaches up to the screen's edge, and has no header here. */
function BelowStatusBar({children}: {children: ReactNode}) {
  const {top} = useSafeAreaInsets()
  return <View style={{paddingTop: top}}>{children}</View>
}

const styles = StyleSheet.create({edgeToEdge: {margin: 0}})
