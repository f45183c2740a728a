import {type ReactNode, use} from 'react'
import {StyleSheet} from 'react-native'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviCard} from './ZorviCard'

/** Where there is room beside it, a section stands on a card. */
export function MaybeAddCard({children}: {children: ReactNode}) {
  const {matchXs} = use(ContentDimensionsContext)
  return matchXs ? children : <ZorviCard style={styles.card}>{children}</ZorviCard>
}

const styles = StyleSheet.create({card: {padding: StyleConstants.SPACING}})
