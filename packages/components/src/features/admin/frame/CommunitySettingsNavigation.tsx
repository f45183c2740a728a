import {type ReactNode, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {refusalKey} from '@/model/data/calls/refusals'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {t} from '@/translations/translate'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {LeaveGuard, shortDiscardTexts} from '@/ui/forms/LeaveGuard'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {BackButton, type BackButtonProps} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'

type CommunitySettingsNavigationProps = {
  backButtonProps?: BackButtonProps
  children: ReactNode
  hasChanged?: boolean
  headerTitle: string
  onBack?: () => void
  /** Saves. Resolves to whether the screen may close. */
  onCommit?: () => Promise<boolean>
}

/** Milliseconds to wait before saving, so that a focused field can report its last input. */
const inputDelay = 500

/** Frame of a settings screen: asks before discarding changes, and closes after saving. */
export function CommunitySettingsNavigation({
  backButtonProps,
  children,
  hasChanged = false,
  headerTitle,
  onBack,
  onCommit,
}: CommunitySettingsNavigationProps) {
  const closeScreen = useCloseScreen()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isSaving, setIsSaving] = useState(false)
  const [isDone, setIsDone] = useState(false)
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  const isSavable = hasChanged || hasSaveFailed

  const commit = async () => {
    if (!onCommit) return
    Keyboard.dismiss()
    setIsSaving(true)
    setHasSaveFailed(false)
    await new Promise(resolve => setTimeout(resolve, inputDelay))
    try {
      if (await onCommit()) {
        setIsDone(true)
        closeScreen()
        return
      }
    } catch (error) {
      setHasSaveFailed(true)
      setAlert([t('adminSettings:saveFailed'), t(refusalKey(error) ?? 'shared:contactToSupport')])
    }
    setIsSaving(false)
  }

  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard
        hasUnsavedChanges={isSavable && !isDone}
        isSaving={isSaving && !isDone}
        texts={shortDiscardTexts}
      />
      <MobileHeader
        left={<BackButton onPress={onBack} {...backButtonProps} />}
        right={
          <View style={styles.confirm}>
            <ConfirmButton
              onPress={() => void commit()}
              showActivityIndicator={isSaving}
              visible={isSavable}
            />
          </View>
        }
        title={headerTitle}
      />
      <DropShadowScrollView contentContainerStyle={styles.content}>{children}</DropShadowScrollView>
      <ZorviAlert text={alert} />
    </View>
  )
}

const styles = StyleSheet.create({
  confirm: {alignItems: 'flex-end', minWidth: 40},
  content: {flexGrow: 1, paddingBottom: 3 * StyleConstants.SPACING},
})
