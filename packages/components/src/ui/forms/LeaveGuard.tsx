import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {type ReactNode, useEffect, useState} from 'react'
import {Keyboard} from 'react-native'
import {isNavigatingWithoutAsking, postponeNavigation} from '@/model/navigation/navigateWith'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {AboveScreens} from '@/ui/overlays/layers/AboveScreens'
import {SlowSaveDialog} from './SlowSaveDialog'
import {useMarkUnsavedForm} from './unsavedForms'
import {useRestoreUrl} from './useRestoreUrl'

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

type LeaveQuestion = {isOpen: boolean; leave: () => void; stay: () => void}

type LeaveGuardProps = {
  /** Whether the last save has failed: a user who tried to leave during it stays, and reads the error. */
  hasSaveFailed?: boolean
  /** Whether there are unsaved changes. */
  hasUnsavedChanges: boolean
  /** While saving, the user isn't asked: the screen closes as soon as saving has succeeded. */
  isSaving: boolean
  /** Called when the question opens, so that the caller can stop a pending automatic save. */
  onAsk?: () => void
  /** Replaces the dialog, for forms that also offer to save: the question closes when saving starts. */
  renderQuestion?: (question: LeaveQuestion) => ReactNode
  texts?: LeaveTexts
}

/** The user's attempt to leave, while they are asked or the form is saving. */
type Attempt = {isAsked: boolean; leave: () => void}

const handledActions = new WeakSet<NavigationAction>()

/**
 * Asks before the user leaves a screen with unsaved changes, and keeps a group's access checks from replacing
 * the screen. Render it inside that screen. If a modal contains another form, only the first one asks.
 */
export function LeaveGuard({
  hasSaveFailed = false,
  hasUnsavedChanges,
  isSaving,
  onAsk,
  renderQuestion,
  texts = discardTexts,
}: LeaveGuardProps) {
  const navigation = useNavigation()
  const {t} = useTranslation()
  const restoreUrl = useRestoreUrl()
  const [{attempt, end}, change] = useState<{attempt?: Attempt; end?: () => void}>({})

  const isGuarding = hasUnsavedChanges || isSaving
  useMarkUnsavedForm(isGuarding)
  usePreventRemove(isGuarding, ({data: {action}}) => {
    if (handledActions.has(action)) return
    handledActions.add(action)
    const leave = postponeNavigation(() => navigation.dispatch(action))
    if (isNavigatingWithoutAsking()) return leave()
    Keyboard.dismiss()
    if (!isSaving) onAsk?.()
    change({attempt: {isAsked: !isSaving, leave}})
  })

  // If a link has opened another screen, the blocked action would leave that one instead.
  useEffect(() => navigation.addListener('blur', () => change({})), [navigation])

  /** The first answer counts: dialogs are also dismissed after a press on one of their buttons. */
  const finish = (isLeaving: boolean) =>
    change(current =>
      current.attempt ? {end: isLeaving ? current.attempt.leave : restoreUrl} : current,
    )
  useEffect(() => void end?.(), [end])
  const leave = () => finish(true)
  const stay = () => finish(false)

  const isWaiting = attempt?.isAsked === false
  if (attempt?.isAsked && isSaving) change({attempt: {...attempt, isAsked: false}})
  // Changes that are still unsaved mean that saving has failed.
  if (isWaiting && !isSaving) finish(!hasUnsavedChanges && !hasSaveFailed)

  const isOpen = attempt?.isAsked === true
  return (
    // A notification may be pressed while a modal covers the form.
    <AboveScreens>
      {renderQuestion?.({isOpen, leave, stay}) ?? (
        <ZorviDialog
          actions={[
            {label: t(texts.stay)},
            {color: NewPalette.error.base, label: t(texts.leave), onPress: leave},
          ]}
          body={texts.body ? t(texts.body) : ''}
          onDismiss={stay}
          title={t(texts.title)}
          visible={isOpen}
        />
      )}
      {isWaiting && <SlowSaveDialog attempt={attempt} onLeave={leave} />}
    </AboveScreens>
  )
}
