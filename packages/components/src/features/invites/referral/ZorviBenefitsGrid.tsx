import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {listBenefitPictures} from './benefitPictures'

export function ZorviBenefitsGrid() {
  const {t} = useTranslation()
  const {width: windowWidth} = useContentDimensions()
  const width = Math.min(400, 0.9 * windowWidth)
  return (
    <View style={styles.grid}>
      {listBenefitPictures().map(({label, source}) => (
        <ZorviCard
          accessibilityLabel={t(label)}
          key={label}
          role="img"
          style={{height: width / 2, width}}
        >
          <ZorviImage source={source} style={styles.picture} />
        </ZorviCard>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  grid: {
    alignSelf: 'center',
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    maxWidth: 850,
  },
  picture: {borderRadius: StyleConstants.ROUNDNESS, height: '100%', width: '100%'},
})
