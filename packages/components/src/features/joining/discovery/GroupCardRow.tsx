import {StyleSheet, View} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export const pictureSize = 96

type GroupCardRowProps = {
  description: string
  descriptionLines: number
  heroImageUrl?: string
  name: string
}

/** The name, description and picture of a group, for all types of group cards. */
export function GroupCardRow({
  description,
  descriptionLines,
  heroImageUrl,
  name,
}: GroupCardRowProps) {
  return (
    <View style={groupCardStyles.row}>
      <View style={groupCardStyles.texts}>
        <ZorviTypography numberOfLines={2} style={TextStyles.bold}>
          {name}
        </ZorviTypography>
        {description !== '' && (
          <ZorviTypography numberOfLines={descriptionLines} variant="body2-regular">
            {description}
          </ZorviTypography>
        )}
      </View>
      {!!heroImageUrl && (
        <ZorviImage
          resizeHeight={pictureSize * 2}
          resizeWidth={pictureSize * 2}
          style={styles.picture}
          uri={heroImageUrl}
        />
      )}
    </View>
  )
}

export const groupCardStyles = StyleSheet.create({
  card: {padding: StyleConstants.SPACING},
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2},
  texts: {flex: 1, gap: 4, justifyContent: 'center'},
})

const styles = StyleSheet.create({
  picture: {borderRadius: StyleConstants.ROUNDNESS, height: pictureSize, width: pictureSize},
})
