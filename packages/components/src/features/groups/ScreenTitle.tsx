import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ExperimentFlags} from '@/model/analytics/experiments/ExperimentFlags'
import {useFlag} from '@/model/analytics/experiments/useFlag'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddFab} from './AddFab'

type ScreenTitleProps = {
  centerElement?: ReactNode
  screen: 'events' | 'feed' | 'members' | 'topics'
}

/** The title of a group's tab, with an add button for members who have the permission. */
export function ScreenTitle({centerElement, screen}: ScreenTitleProps) {
  const communityId = useSelector(selectActiveCommunityId)
  const {t} = useTranslation()
  const hasCreateFlow = useFlag(ExperimentFlags.Topics_CreateFlow)
  const canAdd = {
    events: useHasRolePermission({communityId, permission: 'eventsCreate'}),
    members: useHasRolePermission({communityId, permission: 'invitesCreate'}),
    topics: useHasRolePermission({communityId, permission: 'topicsCreate'}) && !hasCreateFlow,
  }
  return (
    <View style={styles.row}>
      {/* Leaves room for the buttons with large text. */}
      <ZorviTypography maxFontSizeMultiplier={1.4} role="heading" variant="heading1-bold">
        {t(`screenTitles:${screen}`)}
      </ZorviTypography>
      {centerElement}
      {screen !== 'feed' && canAdd[screen] ? <AddFab screen={screen} /> : <View />}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, justifyContent: 'space-between', minHeight: 48},
})
