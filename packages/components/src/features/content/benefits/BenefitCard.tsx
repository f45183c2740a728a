import {StyleSheet, View} from 'react-native'
import type {BenefitRecord} from '@/model/content/benefitRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BenefitImage} from './BenefitImage'

type BenefitCardProps = {
  benefit: BenefitRecord
  communityId: string
  height: number
  isSelected?: boolean
  onLongPress?: () => void
  /** Opens the benefit by default. */
  onPress?: () => void
  testId?: string
  width: number
}

export function BenefitCard(props: BenefitCardProps) {
  const {
    benefit,
    communityId,
    height,
    isSelected = false,
    onLongPress,
    onPress,
    testId,
    width,
  } = props
  const navigation = useZorviNavigation()
  const {benefitId, discount, imageUrl, name} = benefit
  const open = () => navigation.goToDeepLink(ZorviLinks.Benefits_Details(communityId, benefitId))
  return (
    <ZorviCard
      onLongPress={onLongPress}
      onPress={onPress ?? open}
      style={[styles.card, {minHeight: height, width}, isSelected && styles.selected]}
      testID={testId}
    >
      <BenefitImage imageUrl={imageUrl} size={width} />
      <View style={styles.texts}>
        <ZorviTypography color={NewPalette.grey[990]} numberOfLines={2} variant="body1-medium">
          {name}
        </ZorviTypography>
        {discount?.description ? (
          <ZorviTypography
            color={NewPalette.secondary.base}
            numberOfLines={1}
            variant="body2-regular"
          >
            {discount.description}
          </ZorviTypography>
        ) : null}
      </View>
    </ZorviCard>
  )
}

const styles = StyleSheet.create({
  card: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    overflow: 'hidden',
  },
  selected: {borderColor: NewPalette.secondary.base, borderWidth: 2},
  texts: {gap: 8, padding: StyleConstants.SPACING, paddingTop: 12},
})
