import {useRoute} from '@react-navigation/native'
import {type ReactNode, useContext} from 'react'
import {View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useMaybeUpdateActiveCommunity} from '@/model/groups/useMaybeUpdateActiveCommunity'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {EditPrivateInfo} from './EditPrivateInfo'

function Frame({children, onBack}: {children: ReactNode; onBack?: () => void}) {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton onPress={onBack} />}
        title={t('newMemberOnboardings:privateInfoForAdmin')}
      />
      {children}
    </View>
  )
}

/** Replaces a group's tabs until the member has given the private info that the group asks for. */
export function MissingPrivateInfoScreen() {
  const navigation = useZorviNavigation()
  const {communityId} = useContext(CommunityContext)
  return (
    <Frame onBack={() => navigation.openDrawer()}>
      <EditPrivateInfo communityId={communityId} onSuccess={() => undefined} />
    </Frame>
  )
}

export function EditPrivateInfoScreen() {
  const closeScreen = useCloseScreen()
  const {communityId} = useRoute<RouteOf<'EditPrivateInfoScreen'>>().params
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <Frame>
      <EditPrivateInfo communityId={communityId} onSuccess={closeScreen} />
    </Frame>
  )
}
