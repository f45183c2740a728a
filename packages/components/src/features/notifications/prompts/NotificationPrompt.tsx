import {useSyncExternalStore} from 'react'
import {NewPalette} from '../../../ui/look/palette'
import {ZorviDialog} from '../../../ui/overlays/ZorviDialog'
import {softPrompts} from './NotificationPermissionsPrompt'
import {softPromptDialog} from './softPromptDialog'

/** The app's own question, before the system's. One for the whole app. */
export function NotificationPrompt() {
  const prompt = useSyncExternalStore(softPromptDialog.subscribe, softPromptDialog.get)
  if (!prompt) return null
  const {body, title} = softPrompts[prompt.context]
  const answer = (isAllowed?: boolean) => () => {
    softPromptDialog.set(undefined)
    prompt.onAnswer(isAllowed)
  }
  return (
    <ZorviDialog
      actions={[
        {label: 'Not now', onPress: answer(false)},
        {color: NewPalette.secondary.base, label: 'Allow', onPress: answer(true)},
      ]}
      body={body}
      onDismiss={() => {
        // The buttons close it too, after their answer.
        if (softPromptDialog.get() === prompt) answer()()
      }}
      title={title}
      visible
    />
  )
}
