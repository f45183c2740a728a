import {useRef, useState} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useJoinErrors} from './useJoinErrors'

/** Shows that a request to join is pending, with a button to withdraw it. */
export function PendingRequest({communityId}: {communityId: string}) {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const block = useRef<HostInstance>(null)
  const {clearError, showError} = useJoinErrors(block)
  const {t} = useTranslation()
  const [isAsking, askToWithdraw, closeDialog] = useZorviDialogState()
  const [isWithdrawing, setIsWithdrawing] = useState(false)

  const withdraw = async () => {
    clearError()
    setIsWithdrawing(true)
    try {
      await writeWhileConnected(() =>
        dispatch(UserSettingsFirebase.RemoveProspectiveCommunity(communityId)),
      )
    } catch {
      showError()
    }
    setIsWithdrawing(false)
  }

  return (
    <View ref={block} style={styles.block}>
      <ZorviTypography align="center" variant="title2-semibold">
        {t('groupDiscovery:joinRequestSent')}
      </ZorviTypography>
      <NewZorviButton
        label={t('groupDiscovery:updateMyProfile')}
        onPress={() => navigation.goToDeepLink(ZorviLinks.MyAccount_ProfileEdit())}
        size="large"
        testID={TestId.Discovery_GoToMyProfile}
      />
      <NewZorviButton
        busy={isWithdrawing}
        label={t('groupDiscovery:cancelInterest')}
        mode="outlined"
        onPress={askToWithdraw}
        size="large"
        testID={TestId.Discovery_CancelInterest}
      />
      <NewZorviDialog
        actions={[
          {
            color: NewPalette.error.base,
            label: t('groupDiscovery:cancelRequest'),
            onPress: () => void withdraw(),
          },
          {label: t('shared:close'), mode: 'outlined'},
        ]}
        body={t('groupDiscovery:noLongerInterestedBody')}
        onDismiss={closeDialog}
        title={t('groupDiscovery:noLongerInterested')}
        visible={isAsking}
      />
    </View>
  )
}

const styles = StyleSheet.create({block: {gap: 8}})
