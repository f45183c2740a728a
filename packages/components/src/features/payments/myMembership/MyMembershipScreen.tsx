import {useRoute} from '@react-navigation/native'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {useMaybeUpdateActiveCommunity} from '@/model/groups/useMaybeUpdateActiveCommunity'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useTranslation} from '@/translations/useTranslation'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {MyPaidMembership} from './MyPaidMembership'

export function MyMembershipScreen() {
  const {communityId} = useRoute<RouteOf<'MyMembershipScreen'>>().params
  const {t} = useTranslation()
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <CommunityContextProvider communityId={communityId}>
      <TitledScreen title={t('groupSettings:myMembership')}>
        <DropShadowScrollView>
          <ZorviContainer maxWidth="xs">
            <MyPaidMembership />
          </ZorviContainer>
        </DropShadowScrollView>
      </TitledScreen>
    </CommunityContextProvider>
  )
}
