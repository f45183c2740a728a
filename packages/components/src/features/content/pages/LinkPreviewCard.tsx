import Link from 'lucide-react-native/icons/link'
import {StyleSheet, View} from 'react-native'
import type {PageRecord} from '@/model/content/pages/pageRecord'
import {addScheme} from '@/model/content/webAddress'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {parseUrl} from '@/translations/parseUrl'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type LinkPreviewCardProps = {preview?: PageRecord['linkPreview']; url: string}

export function LinkPreviewCard({preview, url}: LinkPreviewCardProps) {
  const openLink = useOpenRecordLink()
  const address = addScheme(preview?.url || url)
  const {faviconUrl = '', imageUrl = '', title = ''} = preview ?? {}
  return (
    <FadingPressable
      onPress={() => openLink(address, {above: true})}
      role="link"
      style={[styles.card, !imageUrl && styles.row]}
    >
      {imageUrl ? (
        <ZorviImage aspectRatio={1.9} resizeWidth={800} style={styles.image} uri={imageUrl} />
      ) : (
        <View style={styles.icon}>
          {faviconUrl ? (
            <ZorviImage resizeMode="contain" style={styles.favicon} uri={faviconUrl} />
          ) : (
            <Link color={NewPalette.grey[950]} size={30} />
          )}
        </View>
      )}
      <View style={[styles.texts, Boolean(imageUrl) && styles.textsBelow]}>
        {preview ? (
          <>
            <ZorviTypography numberOfLines={2} variant="body1-semibold">
              {title}
            </ZorviTypography>
            <ZorviTypography color={NewPalette.grey[950]} numberOfLines={1} variant="body2-regular">
              {parseUrl(address)?.hostname ?? address}
            </ZorviTypography>
          </>
        ) : (
          <ZorviTypography numberOfLines={1}>{url}</ZorviTypography>
        )}
      </View>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  card: {
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[500],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    padding: 8,
  },
  favicon: {height: 40, width: 40},
  icon: {alignItems: 'center', height: 50, justifyContent: 'center', width: 40},
  image: {borderTopLeftRadius: 8, borderTopRightRadius: 8, width: '100%'},
  row: {alignItems: 'center', flexDirection: 'row'},
  texts: {flexShrink: 1, gap: 4},
  textsBelow: {paddingHorizontal: 16},
})
