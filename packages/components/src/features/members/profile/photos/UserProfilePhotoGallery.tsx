import {useRef, useState} from 'react'
import {
  Platform,
  Pressable,
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  View,
} from 'react-native'
import type {ProfilePhoto} from '@/model/auth/profiles/userProfileRecord'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {findGalleryUrls} from './galleryPhotos'

const isWeb = Platform.OS === 'web'

/** A user's photos, swiped horizontally. */
export function UserProfilePhotoGallery({
  profilePhotos,
}: {
  profilePhotos: Record<string, ProfilePhoto>
}) {
  const urls = findGalleryUrls(profilePhotos)
  const pages = useRef<ScrollViewInstance>(null)
  const [{offset, pageWidth}, setLayout] = useState({offset: 0, pageWidth: 0})
  const [activeIndex, setActiveIndex] = useState(0)
  return (
    <View
      onLayout={({nativeEvent: {layout}}) =>
        setLayout({offset: activeIndex * layout.width, pageWidth: layout.width})
      }
      style={{aspectRatio: 1, width: '100%'}}
    >
      {/* Safari starts at the last photo if the photos are rendered before they have a width. */}
      {pageWidth > 0 && (
        <ScrollView
          contentOffset={{x: offset, y: 0}}
          horizontal
          // Remounts the list on phones, which otherwise stop between two photos when the photos' width changes.
          key={isWeb ? undefined : pageWidth}
          onScroll={({nativeEvent}) =>
            setActiveIndex(Math.round(nativeEvent.contentOffset.x / pageWidth))
          }
          pagingEnabled
          ref={pages}
          scrollEventThrottle={50}
          showsHorizontalScrollIndicator={false}
        >
          {urls.map(url => (
            <ZorviImage
              key={url}
              resizeHeight={600}
              resizeWidth={600}
              style={{height: pageWidth, width: pageWidth}}
              uri={url}
            />
          ))}
        </ScrollView>
      )}
      {/* Lets the edge swipe go back: the ScrollView would take it over. */}
      {activeIndex === 0 && <View style={styles.edge} />}
      {urls.length > 1 && (
        <View style={styles.dots}>
          {urls.map((url, index) => (
            <Pressable
              accessibilityLabel={`${index + 1} / ${urls.length}`}
              aria-current={index === activeIndex}
              disabled={!isWeb}
              hitSlop={8}
              key={url}
              onPress={() => pages.current?.scrollTo({x: index * pageWidth})}
              style={[styles.dot, index === activeIndex && styles.activeDot]}
            />
          ))}
        </View>
      )}
    </View>
  )
}

const dotSize = isWeb ? 12 : 8

const styles = StyleSheet.create({
  activeDot: {backgroundColor: '#ffffff'},
  dot: {
    borderColor: '#ffffff',
    borderRadius: dotSize,
    borderWidth: 1,
    boxShadow: '0 0 3px #0006',
    height: dotSize,
    width: dotSize,
  },
  dots: {
    alignSelf: 'center',
    bottom: 16,
    flexDirection: 'row',
    gap: 8,
    position: 'absolute',
  },
  edge: {bottom: 0, left: 0, position: 'absolute', top: 0, width: 50},
})
