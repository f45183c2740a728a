import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {Keyboard} from 'react-native'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {SlowSaveQuestion} from './SlowSaveQuestion'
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
export const shortDiscardTexts: LeaveTexts = {
  leave: 'shared:ok',
  stay: 'shared:cancel',
  title: 'shared:loseUnsavedChanges',
}

type LeaveGuardProps = {
  /** Something would be lost. */
  isArmed: boolean
  /** Nobody is asked meanwhile: whoever wants to leave does so as soon as it has worked. */
  isSaving: boolean
  /** The question opens: what would be saved by itself a little later must not be, behind their back. */
  onAsk?: () => void
  /**
   * Takes back what had been done already for the way that is held back, and answers what does it again
   * for those who take it after all.
   */
  onHold?: () => () => void
  texts?: LeaveTexts
}

type HeldBack = {action: NavigationAction; isAsked: boolean; prepare?: () => void}

/**
 * Asks before a screen with unsaved changes is left, by whichever way, and keeps a group's gates from
 * taking it away meanwhile. Stands inside the screen that it guards.
 */
export function LeaveGuard({
  isArmed,
  isSaving,
  onAsk,
  onHold,
  texts = discardTexts,
}: LeaveGuardProps) {
  const navigation = useNavigation()
  const {t} = useTranslation()
  const hasLeft = useRef(false)
  const [heldBack, setHeldBack] = useState<HeldBack>()
  const returnToAddress = useReturnToAddress()
  const isGuarding = isArmed || isSaving

  useUnsavedFormMark(isGuarding)

  usePreventRemove(isGuarding, ({data}) => {
    Keyboard.dismiss()
    hasLeft.current = false
    if (!isSaving) onAsk?.()
    setHeldBack({action: data.action, isAsked: !isSaving, prepare: onHold?.()})
  })

  // A link has opened another screen meanwhile: the way would lead back from that one.
  useEffect(() => navigation.addListener('blur', () => setHeldBack(undefined)), [navigation])

  const take = ({action, prepare}: HeldBack) => {
    hasLeft.current = true
    prepare?.()
    navigation.dispatch(action)
  }
  const leave = () => {
    if (heldBack) take(heldBack)
  }
  const close = () => {
    setHeldBack(undefined)
    if (!hasLeft.current) returnToAddress()
  }

  const isWaiting = heldBack?.isAsked === false
  const [awaited, setAwaited] = useState<HeldBack>()
  if (isWaiting && !isSaving) {
    setAwaited(heldBack)
    setHeldBack(undefined)
  }
  const endWait = useEffectEvent((way: HeldBack) => {
    // What is still unsaved was refused.
    if (isArmed) returnToAddress()
    else take(way)
  })
  useEffect(() => {
    if (awaited) endWait(awaited)
  }, [awaited])

  return isWaiting ? (
    <SlowSaveQuestion onLeave={leave} way={heldBack} />
  ) : (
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
