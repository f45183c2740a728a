import {useState, useSyncExternalStore} from 'react'
import {softPrompts} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {softPromptDialog} from '@/model/notifications/prompts/softPromptDialog'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'

/** The app's own question, before the system's. One for the whole app. */
export function NotificationPrompt() {
  const prompt = useSyncExternalStore(softPromptDialog.subscribe, softPromptDialog.get)
  const isCovered = useHasOpenOverlay()
  const {t} = useTranslation()
  const [shown, setShown] = useState<typeof prompt>()
  // Under a window that was opened meanwhile it would take the keys from there, unseen.
  if (prompt && prompt !== shown && !isCovered) setShown(prompt)
  if (!prompt || prompt !== shown) return null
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
        // The buttons close it too, after their answer.
        if (softPromptDialog.get() === prompt) answer()()
      }}
      title={t(title)}
      visible
    />
  )
}
