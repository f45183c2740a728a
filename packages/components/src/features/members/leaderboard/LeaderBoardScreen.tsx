import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useRefusal} from '@/features/roles/useRefusal'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCanReadCheckIns} from '@/model/members/useCanReadCheckIns'
import {useMemberMetricsListener} from '@/model/members/useMemberMetricsListener'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {NewPalette} from '@/ui/look/palette'
import {LeaderBoard} from './LeaderBoard'

export function LeaderBoardScreen() {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const mayRead = useCanReadCheckIns(communityId)
  const refusal = useRefusal(communityId, mayRead)
  useMemberMetricsListener(communityId, mayRead)
  return (
    <View style={styles.screen}>
      {refusal ? (
        <>
          <MobileHeader left={<BackButton />} title={t('members:eventsLeaderboardTitle')} />
          {refusal}
        </>
      ) : (
        <LeaderBoard />
      )}
    </View>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
