import {StyleSheet, View} from 'react-native'
import {MilestoneBadge} from '@/features/events/milestones/MilestoneBadge'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function LeaderBoardZeroState({flexDirection}: {flexDirection: 'column' | 'row'}) {
  const {t} = useTranslation()
  const isRow = flexDirection === 'row'
  return (
    <View style={isRow ? styles.row : styles.column}>
      <MilestoneBadge firstLine={t('shared:first')} secondLine={t('events:event')} />
      <ZorviTypography align={isRow ? 'left' : 'center'} style={isRow && styles.besideBadge}>
        {t('members:eventsLeaderboardZeroState')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  besideBadge: {flex: 1, marginTop: 24},
  column: {alignItems: 'center', gap: 8, paddingBottom: 24},
  row: {
    flexDirection: 'row',
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
  },
})
