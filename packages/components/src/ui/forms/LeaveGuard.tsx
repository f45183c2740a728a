import {useNavigation} from '@react-navigation/native'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {SlowSaveDialog} from './SlowSaveDialog'
import {usePreventLeaving} from './usePreventLeaving'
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

type LeaveGuardProps = {
  /** Whether the last save has failed: a user who tried to leave during it stays, and reads the error. */
  hasSaveFailed?: boolean
  /** Whether there are unsaved changes. */
  hasUnsavedChanges: boolean
  /** While saving, the user isn't asked: the screen closes as soon as saving has succeeded. */
  isSaving: boolean
  /** Called when the question opens, so that the caller can stop a pending automatic save. */
  onAsk?: () => void
  texts?: LeaveTexts
}

type BlockedNavigation = {isAsked: boolean; leave: () => void}

/**
 * Asks before the user leaves a screen with unsaved changes, and keeps a group's access checks from replacing
 * the screen. Render it inside that screen.
 */
export function LeaveGuard({
  hasSaveFailed = false,
  hasUnsavedChanges,
  isSaving,
  onAsk,
  texts = discardTexts,
}: LeaveGuardProps) {
  const navigation = useNavigation()
  const {t} = useTranslation()
  const hasLeft = useRef(false)
  const [blocked, setBlocked] = useState<BlockedNavigation>()
  const restoreUrl = useRestoreUrl()

  usePreventLeaving(hasUnsavedChanges || isSaving, leave => {
    hasLeft.current = false
    if (!isSaving) onAsk?.()
    setBlocked({isAsked: !isSaving, leave})
  })

  // If a link has opened another screen, the blocked action would leave that one instead.
  useEffect(() => navigation.addListener('blur', () => setBlocked(undefined)), [navigation])

  const leave = () => {
    hasLeft.current = true
    blocked?.leave()
  }
  const close = () => {
    setBlocked(undefined)
    if (!hasLeft.current) restoreUrl()
  }

  const isWaiting = blocked?.isAsked === false
  const [finished, setFinished] = useState<BlockedNavigation>()
  if (isWaiting && !isSaving) {
    setFinished(blocked)
    setBlocked(undefined)
  }
  const finishWaiting = useEffectEvent((finishedWait: BlockedNavigation) => {
    // Changes that are still unsaved mean that saving has failed.
    if (hasUnsavedChanges || hasSaveFailed) restoreUrl()
    else finishedWait.leave()
  })
  useEffect(() => {
    if (finished) finishWaiting(finished)
  }, [finished])

  return isWaiting ? (
    <SlowSaveDialog attempt={blocked} onLeave={leave} />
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
      // A notification may be pressed while a modal covers the form.
      isAboveModals
      onDismiss={close}
      title={t(texts.title)}
      visible={blocked !== undefined}
    />
  )
}
