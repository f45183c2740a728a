import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {TestId} from '@/ui/testIds/TestId'

type PublishedSheetProps = {communityId: string; onDismiss: () => void; visible: boolean}

/** Confirms that the questions have been published, and asks the leader to answer them. */
export function PublishedSheet({communityId, onDismiss, visible}: PublishedSheetProps) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  return (
    <NewZorviDialog
      actions={[
        {
          label: t('newMemberOnboardings:complateProfileInfo'),
          mode: 'outlined',
          onPress: () =>
            navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_PrivateInfo(communityId)),
          size: 'large',
          testID: TestId.EditPrivateInfo_CompleteProfile,
        },
        {
          label: t('newMemberOnboardings:returnToAdminSettings'),
          onPress: navigation.goBack,
          size: 'large',
        },
      ]}
      body={t('newMemberOnboardings:privateMemberInfoLaunchedBody')}
      onDismiss={onDismiss}
      title={t('newMemberOnboardings:privateMemberInfoLaunched')}
      visible={visible}
    />
  )
}
