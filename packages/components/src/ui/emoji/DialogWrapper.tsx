import type {ReactNode} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {NativeModal} from '../overlays/NativeModal'
import {NewZorviDialog} from '../overlays/NewZorviDialog'
import {useTranslation} from '../translations/useTranslation'
import {useKeyboardHeight} from './useKeyboardHeight'

type DialogWrapperProps = {children: ReactNode; onDismiss: () => void; visible: boolean}

/** Keeps the picker's search field clear of the keyboard, each system in its own way. */
export function DialogWrapper({children, onDismiss, visible}: DialogWrapperProps) {
  const {t} = useTranslation()
  if (Platform.OS === 'android') {
    return (
      <NativeModal onDismiss={onDismiss} visible={visible}>
        {children}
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
      <AboveKeyboard>{children}</AboveKeyboard>
    </NewZorviDialog>
  )
}

function AboveKeyboard({children}: {children: ReactNode}) {
  const paddingBottom = useKeyboardHeight()
  return <View style={{paddingBottom}}>{children}</View>
}

const styles = StyleSheet.create({edgeToEdge: {margin: 0}})
