import {StyleSheet} from 'react-native'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {selectedState} from '@/ui/look/selectedState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type MetricCardProps = {
  color: string
  /** null while loading */
  count: number | null
  fontSize: number
  label: string
  onPress: () => void
  selected: boolean
}

/** Shows the number of members in a category. Selecting the card lists these members below. */
export function MetricCard({color, count, fontSize, label, onPress, selected}: MetricCardProps) {
  const text = label.toLowerCase()
  return (
    <ZorviCard
      aria-busy={count === null}
      {...selectedState(selected)}
      onPress={onPress}
      style={[styles.card, selected && styles.selected]}
    >
      <ZorviTypography
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[styles.text, {color, fontSize: 2 * fontSize, lineHeight: 2.6 * fontSize}]}
      >
        {count ?? '–'}
      </ZorviTypography>
      <ZorviTypography
        adjustsFontSizeToFit
        maxFontSizeMultiplier={1.4}
        numberOfLines={1}
        style={[styles.text, {color, fontSize, lineHeight: 1.4 * fontSize}]}
      >
        {text}
      </ZorviTypography>
    </ZorviCard>
  )
}

const styles = StyleSheet.create({
  // On narrow phones the longest label is nearly as wide as its card.
  card: {alignItems: 'center', flex: 1, minWidth: 0, paddingVertical: 8},
  selected: {borderColor: NewPalette.secondary.base},
  text: {fontWeight: 'bold'},
})
