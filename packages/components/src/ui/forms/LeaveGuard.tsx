import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useRef, useState} from 'react'
import {Keyboard} from 'react-native'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useUnsavedFormMark} from './unsavedForms'
import {useReturnToAddress} from './useReturnToAddress'

type LeaveTexts = {body?: TextKey; leave: TextKey; stay: TextKey; title: TextKey}

const discardTexts: LeaveTexts = {
  body: 'shared:discardChangesBody',
  leave: 'shared:discard',
  stay: 'shared:dontLeave',
  title: 'shared:discardChanges',
}

/** For forms that say in a few words what is lost. */
export const loseTexts: LeaveTexts = {
  leave: 'shared:ok',
  stay: 'shared:cancel',
  title: 'shared:loseUnsavedChanges',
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
export function LeaveGuard({isArmed, onStay, texts = discardTexts}: LeaveGuardProps) {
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
        {label: t(texts.stay)},
        {
          color: NewPalette.error.base,
          label: t(texts.leave),
          onPress: leave,
        },
      ]}
      body={texts.body ? t(texts.body) : ''}
      onDismiss={close}
      title={t(texts.title)}
      visible={heldBack !== undefined}
    />
  )
}
