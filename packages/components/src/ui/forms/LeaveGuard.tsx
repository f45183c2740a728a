import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useRef, useState} from 'react'
import {Keyboard} from 'react-native'
import {NewPalette} from '../look/palette'
import {ZorviDialog} from '../overlays/ZorviDialog'
import {useTranslation} from '../../translations/useTranslation'
import {useUnsavedFormMark} from './unsavedForms'
import {useReturnToAddress} from './useReturnToAddress'

type LeaveTexts = {body: string; leave: string; stay: string; title: string}

/** These are English in every language. */
export const discardTexts: LeaveTexts = {
  body: 'You have unsaved changes. Are you sure to discard them and leave the screen?',
  leave: 'Discard',
  stay: "Don't leave",
  title: 'Discard changes?',
}

type LeaveGuardProps = {
  isArmed: boolean
  /** Takes back what had been done already for the way that the person then didn't take. */
  onStay?: () => void
  texts?: LeaveTexts
}

/**
 * Asks before a screen with unsaved changes is left, by whichever way, and keeps a group's gates from
 * taking it away meanwhile. Stands inside the screen that it guards.
 */
export function LeaveGuard({isArmed, onStay, texts}: LeaveGuardProps) {
  const navigation = useNavigation()
  const {t} = useTranslation()
  const hasLeft = useRef(false)
  const [heldBack, setHeldBack] = useState<NavigationAction>()
  const returnToAddress = useReturnToAddress()

  useUnsavedFormMark(isArmed)

  usePreventRemove(isArmed, ({data}) => {
    Keyboard.dismiss()
    hasLeft.current = false
    setHeldBack(data.action)
  })

  const leave = () => {
    if (!heldBack) return
    hasLeft.current = true
    navigation.dispatch(heldBack)
  }
  const close = () => {
    setHeldBack(undefined)
    if (hasLeft.current) return
    onStay?.()
    returnToAddress()
  }

  return (
    <ZorviDialog
      actions={[
        {label: texts?.stay ?? t('shared:dontLeave')},
        {
          color: NewPalette.error.base,
          label: texts?.leave ?? t('shared:discard'),
          onPress: leave,
        },
      ]}
      body={texts?.body ?? t('shared:discardChangesBody')}
      onDismiss={close}
      title={texts?.title ?? t('shared:discardChanges')}
      visible={heldBack !== undefined}
    />
  )
}
