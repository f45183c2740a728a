import {useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserInitiatedSignOutAction} from '@/model/auth/authActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MarkSending, useSendingOverlay} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {deleteAccount, isDeletionConfirmed} from './deleteAccount'
import {revokeAppleToken} from './revokeAppleToken'
import {useCurrentUserAuthProviders} from './useSignInMethods'

export const DeleteAccountState = {DELETING: 'DELETING', FAILED: 'FAILED', IDLE: 'IDLE'} as const
type DeleteAccountState = keyof typeof DeleteAccountState

/** Stays open until the back end has responded, because a deletion can't be undone. */
export function DeleteAccountModal(props: {onDismiss: () => void; visible: boolean}) {
  const {onDismiss, visible} = props
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [state, setState] = useState<DeleteAccountState>('IDLE')
  const [text, setText] = useState('')
  const hasAppleToken = useCurrentUserAuthProviders().includes('apple.com') && Platform.OS === 'ios'
  const isDeleting = state === 'DELETING'
  const title = t('userSettings:deleteAccountPermanently')

  const reset = () => {
    setState('IDLE')
    setText('')
    onDismiss()
  }
  const cancel = () => {
    logger.logEvent(AnalyticsEvent.Account_Delete_Cancel)
    reset()
  }
  const {dismiss, wrapContent} = useSendingOverlay(cancel)
  const confirm = async () => {
    setState('DELETING')
    try {
      if (hasAppleToken) await revokeAppleToken()
    } catch (error) {
      logger.logError(error, 'failed to revoke the Apple token')
    }
    try {
      await deleteAccount()
    } catch (error) {
      logger.logError(error, 'failed to delete user account')
      setState('FAILED')
      return
    }
    logger.logEvent(AnalyticsEvent.Account_Delete_Complete)
    reset()
    dispatch(UserInitiatedSignOutAction())
  }

  return (
    <ZorviModal
      accessibilityLabel={title}
      onDismiss={dismiss}
      repositionForKeyboard
      visible={visible}
    >
      {wrapContent(
        <>
          <MarkSending isSending={isDeleting} />
          <View style={styles.content}>
            <ZorviTypography role="heading" variant="title2-semibold">
              {title}
            </ZorviTypography>
            <ZorviTypography>
              {t('userSettings:deleteAccountPermanentlyDescription')}
            </ZorviTypography>
            <NewZorviTextInput
              accessibilityLabel={title}
              autoCapitalize="characters"
              containerStyle={styles.input}
              editable={!isDeleting}
              onChangeText={setText}
              value={text}
            />
            {hasAppleToken && (
              <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
                {t('userSettings:deleteAccountApple')}
              </ZorviTypography>
            )}
            {state === 'FAILED' && (
              <ZorviTypography aria-live="polite" color={NewPalette.error.base} role="alert">
                {t('shared:genericError')}
              </ZorviTypography>
            )}
            <View style={styles.buttons}>
              <NewZorviButton
                color={NewPalette.fg}
                disabled={isDeleting}
                label={t('shared:cancel')}
                mode="text"
                onPress={cancel}
              />
              <NewZorviButton
                busy={isDeleting}
                color={NewPalette.error.base}
                disabled={!isDeletionConfirmed(text)}
                label={t('shared:delete')}
                onPress={() => void confirm()}
              />
            </View>
          </View>
        </>,
      )}
    </ZorviModal>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: 8, justifyContent: 'flex-end'},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  input: {alignSelf: 'center', width: 150},
})
