import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useConfirmDelay} from '@/ui/buttons/useConfirmDelay'
import {NewPalette} from '@/ui/look/palette'
import {MarkSending} from '../layers/sendingOverlay'
import {NewZorviDialog} from './NewZorviDialog'

type DeleteDialogProps = {
  body: string
  /** Default: "Not now". */
  dismissLabel?: string
  isBusy: boolean
  label: string
  onConfirm: () => void
  onDismiss: () => void
  testID?: string
  title: string
  visible: boolean
}

/** Confirms a deletion. Stays open until the request has finished. */
export function DeleteDialog(props: DeleteDialogProps) {
  const {body, dismissLabel, isBusy, label, onConfirm, onDismiss, testID, title, visible} = props
  const {t} = useTranslation()
  const isNew = useConfirmDelay(visible)
  return (
    <NewZorviDialog
      actions={null}
      body={body}
      onDismiss={onDismiss}
      title={title}
      visible={visible}
    >
      <MarkSending isSending={isBusy} />
      <View style={styles.choices}>
        <NewZorviButton
          busy={isBusy}
          color={NewPalette.error.base}
          disabled={isNew}
          label={label}
          onPress={onConfirm}
          size="medium"
          testID={testID}
        />
        <NewZorviButton
          disabled={isBusy}
          label={dismissLabel ?? t('shared:thinkBetter')}
          mode="outlined"
          onPress={onDismiss}
          size="medium"
        />
      </View>
    </NewZorviDialog>
  )
}

const styles = StyleSheet.create({choices: {gap: 8, marginTop: 16}})
