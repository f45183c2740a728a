import {useState, useSyncExternalStore} from 'react'
import {softPrompts} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {softPromptDialog} from '@/model/notifications/prompts/softPromptDialog'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'

/** The app's own dialog before the system's permission prompt. Rendered once for the whole app. */
export function NotificationPrompt() {
  const prompt = useSyncExternalStore(softPromptDialog.subscribe, softPromptDialog.get)
  const isCovered = useHasOpenOverlay()
  const {t} = useTranslation()
  const [displayed, setDisplayed] = useState<typeof prompt>()
  // Waits until other overlays have closed: below them, it would be invisible but take the keyboard focus.
  if (prompt && prompt !== displayed && !isCovered) setDisplayed(prompt)
  if (!prompt || prompt !== displayed) return null
  const {body, title} = softPrompts[prompt.context]
  const answer = (isAllowed?: boolean) => () => {
    softPromptDialog.set(undefined)
    prompt.onAnswer(isAllowed)
  }
  return (
    <ZorviDialog
      actions={[
        {label: t('shared:notNow'), onPress: answer(false)},
        {color: NewPalette.secondary.base, label: t('notifications:allow'), onPress: answer(true)},
      ]}
      body={t(body)}
      onDismiss={() => {
        // The buttons also trigger onDismiss, after their own answer.
        if (softPromptDialog.get() === prompt) answer()()
      }}
      title={t(title)}
      visible
    />
  )
}
