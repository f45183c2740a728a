import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import {useMaybeUpdateActiveCommunity} from '../../../model/groups/useMaybeUpdateActiveCommunity'
import type {RouteOf} from '../../../model/navigation/screenTable'
import {useTranslation} from '../../../translations/useTranslation'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {LoadingScreen} from '../../../ui/layout/notes/LoadingScreen'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {ZorviContainer} from '../../../ui/layout/ZorviContainer'
import {CommunityContextProvider} from '../../groups/CommunityContextProvider'
import {MyPaidMembership} from './MyPaidMembership'

export function MyMembershipScreen() {
  const {communityId} = useRoute<RouteOf<'MyMembershipScreen'>>().params
  const {t} = useTranslation()
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <CommunityContextProvider communityId={communityId}>
      <View style={SharedStyles.screenContainer}>
        <MobileHeader left={<BackButton />} title={t('groupSettings:myMembership')} />
        <DropShadowScrollView>
          <ZorviContainer maxWidth="xs">
            <MyPaidMembership />
          </ZorviContainer>
        </DropShadowScrollView>
      </View>
    </CommunityContextProvider>
  )
}
