import {useEffect, useRef} from 'react'
import {type FlatListInstance, StyleSheet, Text, View} from 'react-native'
import {randomUuid} from '@/model/device/randomUuid'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {preventFocusLoss} from '@/ui/inputs/preventFocusLoss'
import {FlatList} from '@/ui/lists/FlatList'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type Gif, useGifs} from './useGifs'

type CarouselProps = {
  onPick: (metadata: UploadMetadata, upload: Promise<UploadResult>) => void
  searchTerm: string
}

const contentType = 'image/gif'

/** GIFs are already hosted by GIPHY, so they count as uploaded. */
const toFinishedUpload = ({images}: Gif): Parameters<CarouselProps['onPick']> => {
  const {height, url = '', width} = images?.original ?? {}
  const mediaId = randomUuid()
  const size = {
    height: Number.parseInt(height ?? '0', 10),
    width: Number.parseInt(width ?? '0', 10),
  }
  return [
    {...size, contentType, localUri: url, photoId: mediaId},
    Promise.resolve({
      ...size,
      contentType,
      downloadUrl: url,
      mediaId,
      storageBucket: '',
      storagePath: '',
      success: true,
    }),
  ]
}

/** The GIFs found by the search, above the text input. */
export function GiphyCarousel({onPick, searchTerm}: CarouselProps) {
  const {t} = useTranslation()
  const list = useRef<FlatListInstance>(null)
  const {gifs, hasFoundNothing, loadMore} = useGifs(searchTerm)
  useEffect(() => {
    list.current?.scrollToOffset({animated: !Motion.isReduced(), offset: 0})
  }, [searchTerm])

  return (
    <View {...preventFocusLoss} style={styles.carousel}>
      <Text allowFontScaling={false} style={styles.attribution}>
        Powered by GIPHY
      </Text>
      {hasFoundNothing ? (
        <ZorviTypography align="center" style={styles.nothing} variant="title2-semibold">
          {t('chats:noGif')}
        </ZorviTypography>
      ) : (
        <FlatList
          contentContainerStyle={styles.gifs}
          data={gifs}
          horizontal
          keyExtractor={(gif, index) => `${index}-${gif.id}`}
          keyboardShouldPersistTaps="always"
          onEndReached={loadMore}
          onEndReachedThreshold={0.1}
          ref={list}
          renderItem={({item}) => (
            <FadingPressable
              accessibilityLabel="GIF"
              onPress={() => onPick(...toFinishedUpload(item))}
              role="button"
            >
              <ZorviImage
                style={styles.gif}
                uri={item.images?.fixed_height_small?.url || item.images?.original?.url}
              />
            </FadingPressable>
          )}
          showsHorizontalScrollIndicator={false}
        />
      )}
    </View>
  )
}

const height = 100

const styles = StyleSheet.create({
  attribution: {
    alignSelf: 'flex-end',
    color: NewPalette.grey[500],
    fontSize: 10,
    fontWeight: '700',
    lineHeight: 14,
    paddingHorizontal: StyleConstants.SPACING / 2,
  },
  carousel: {gap: 4, minHeight: height + 18, paddingTop: 4},
  gif: {borderRadius: StyleConstants.ROUNDNESS, height, width: 150},
  gifs: {gap: 8, paddingHorizontal: StyleConstants.SPACING / 2},
  nothing: {fontSize: 20, lineHeight: height},
})
