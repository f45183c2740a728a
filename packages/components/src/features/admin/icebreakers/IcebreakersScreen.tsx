import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {CommunitySettingsNavigation} from '../frame/CommunitySettingsNavigation'
import {Icebreakers} from './Icebreakers'
import {useIcebreakersForm} from './useIcebreakersForm'

/** Lets leaders edit the group's icebreakers, then asks them to answer these themselves. */
export function IcebreakersScreen() {
  const communityId = useInitialGroupId()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const form = useIcebreakersForm(communityId)
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  const {rows} = form

  const commit = async () => {
    await form.save()
    // If there are questions, the dialog decides where to go next.
    if (rows?.length) openDialog()
    return !rows?.length
  }

  return (
    <CommunitySettingsNavigation
      backButtonProps={{testID: 'icebreakers-back-button'}}
      hasChanged={form.hasChanged}
      headerTitle={t('adminSettings:icebreakers')}
      onCommit={commit}
    >
      {rows ? <Icebreakers communityId={communityId} form={form} rows={rows} /> : <LoadingScreen />}
      <ZorviDialog
        actions={[
          {color: NewPalette.grey[950], label: t('shared:notNow'), onPress: navigation.goBack},
          {
            color: NewPalette.secondary.base,
            label: t('adminSettings:goToMyProfile'),
            onPress: () =>
              navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_Profile(communityId)),
          },
        ]}
        body={t('adminSettings:icebreakersDialogBody')}
        dismissable={false}
        onDismiss={closeDialog}
        title={t('adminSettings:icebreakersDialogTitle')}
        visible={isDialogOpen}
      />
    </CommunitySettingsNavigation>
  )
}
