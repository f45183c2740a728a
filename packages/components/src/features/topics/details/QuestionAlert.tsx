import {useState} from 'react'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {ErrorMessage} from '../../../ui/inputs/ErrorMessage'
import {Spacer} from '../../../ui/layout/Spacer'
import {NewPalette} from '../../../ui/look/palette'
import {NewZorviDialog} from '../../../ui/overlays/NewZorviDialog'
import {useTranslation} from '../../../translations/useTranslation'

type QuestionAlertProps = {
  body: string
  confirmLabel: string
  /** The alert stays until it is done, and tells when it could not be. */
  onConfirm: () => Promise<void>
  onDismiss: () => void
  testID: string
  title: string
  visible: boolean
}

/** Asks before something that can't be taken back. */
export function QuestionAlert(props: QuestionAlertProps) {
  const {body, confirmLabel, onConfirm, onDismiss, testID, title, visible} = props
  const {t} = useTranslation()
  const [state, setState] = useState<'asking' | 'busy' | 'failed'>('asking')
  const isBusy = state === 'busy'
  const dismiss = () => {
    setState('asking')
    onDismiss()
  }
  const confirm = async () => {
    setState('busy')
    try {
      await onConfirm()
      dismiss()
    } catch {
      setState('failed')
    }
  }
  return (
    <NewZorviDialog
      actions={null}
      body={body}
      dismissable={!isBusy}
      onDismiss={dismiss}
      title={title}
      visible={visible}
    >
      {state === 'failed' && (
        <>
          <Spacer size={8} />
          <ErrorMessage text={t('shared:genericError')} />
        </>
      )}
      <Spacer />
      <NewZorviButton
        color={NewPalette.fg}
        disabled={isBusy}
        label={t('shared:cancel')}
        mode="outlined"
        onPress={dismiss}
        size="medium"
      />
      <Spacer size={8} />
      <NewZorviButton
        busy={isBusy}
        color={NewPalette.error.base}
        label={confirmLabel}
        onPress={() => void confirm()}
        size="medium"
        testID={testID}
      />
    </NewZorviDialog>
  )
}
