import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {Keyboard} from 'react-native'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {SlowSaveQuestion} from './SlowSaveDialog'
import {useUnsavedFormMark} from './unsavedForms'
import {useReturnToAddress} from './useRestoreUrl'

type LeaveTexts = {body?: TextKey; leave: TextKey; stay: TextKey; title: TextKey}

const discardTexts: LeaveTexts = {
  body: 'shared:discardChangesBody',
  leave: 'shared:discard',
  stay: 'shared:dontLeave',
  title: 'shared:discardChanges',
}

/** Shorter texts, for forms that need no explanation. */
export const shortDiscardTexts: LeaveTexts = {
  leave: 'shared:ok',
  stay: 'shared:cancel',
  title: 'shared:loseUnsavedChanges',
}

type LeaveGuardProps = {
  /** Whether there are unsaved changes. */
  isArmed: boolean
  /** While saving, the user isn't asked: the screen closes as soon as saving has succeeded. */
  isSaving: boolean
  /** Called when the question opens, so that the caller can stop a pending automatic save. */
  onAsk?: () => void
  /**
   * Called when navigation is blocked: undoes what the caller did to prepare it. The returned function does
   * it again if the user leaves after all.
   */
  onHold?: () => () => void
  texts?: LeaveTexts
}

type HeldBack = {action: NavigationAction; isAsked: boolean; prepare?: () => void}

/**
 * Asks before the user leaves a screen with unsaved changes, and keeps a group's access checks from replacing
 * the screen. Render it inside that screen.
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

  // If a link has opened another screen, the blocked action would leave that one instead.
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
    // Changes that are still unsaved mean that saving has failed.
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
