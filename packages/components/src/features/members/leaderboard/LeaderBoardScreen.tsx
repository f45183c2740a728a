import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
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
  const canReadCheckIns = useCanReadCheckIns(communityId)
  const permissionNote = usePermissionGate(communityId, canReadCheckIns)
  useMemberMetricsListener(communityId, canReadCheckIns)
  return (
    <View style={styles.screen}>
      {permissionNote ? (
        <>
          <MobileHeader left={<BackButton />} title={t('members:eventsLeaderboardTitle')} />
          {permissionNote}
        </>
      ) : (
        <LeaderBoard />
      )}
    </View>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
