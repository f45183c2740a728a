import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {GalleryParams} from './galleryParams'

/**
 * Adds a header with the name of the control or story. Stories have it inside their decorators, so
 * that their dialogs cover it.
 */
export function PieceFrame({children}: {children: ReactNode}) {
  const navigation = useNavigation<NavigationProp<GalleryParams>>()
  const {group, story} = useRoute<RouteProp<GalleryParams, 'GalleryPiece'>>().params
  return (
    <View style={styles.screen}>
      <MobileHeader
        center={
          <View style={styles.names}>
            {story && (
              <ZorviTypography
                color={NewPalette.grey[950]}
                numberOfLines={1}
                variant="caption-regular"
              >
                {group}
              </ZorviTypography>
            )}
            <ZorviTypography numberOfLines={2} role="heading" variant="body2-semibold">
              {story ?? group}
            </ZorviTypography>
          </View>
        }
        left={<BackButton onPress={() => navigation.goBack()} />}
        underline
      />
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  names: {marginLeft: 12},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
