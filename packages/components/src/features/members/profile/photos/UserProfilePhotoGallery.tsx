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

const isInBrowser = Platform.OS === 'web'

/** A person's photos, to leaf through from side to side. */
export function UserProfilePhotoGallery({
  profilePhotos,
}: {
  profilePhotos: Record<string, ProfilePhoto>
}) {
  const urls = findGalleryUrls(profilePhotos)
  const pages = useRef<ScrollViewInstance>(null)
  const [side, setSide] = useState(0)
  const [active, setActive] = useState(0)
  return (
    <View
      onLayout={({nativeEvent}) => setSide(nativeEvent.layout.width)}
      style={{aspectRatio: 1, width: '100%'}}
    >
      {/* Safari starts at the last photo if the photos are rendered before they have a width. */}
      {side > 0 && (
        <ScrollView
          horizontal
          onScroll={({nativeEvent}) => setActive(Math.round(nativeEvent.contentOffset.x / side))}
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
              style={{height: side, width: side}}
              uri={url}
            />
          ))}
        </ScrollView>
      )}
      {/* A swipe from the screen's edge leads back, not to a photo before the first. */}
      {active === 0 && <View style={styles.edge} />}
      {urls.length > 1 && (
        <View style={styles.dots}>
          {urls.map((url, index) => (
            <Pressable
              accessibilityLabel={`${index + 1} / ${urls.length}`}
              aria-current={index === active}
              disabled={!isInBrowser}
              hitSlop={8}
              key={url}
              onPress={() => pages.current?.scrollTo({x: index * side})}
              style={[styles.dot, index === active && styles.activeDot]}
            />
          ))}
        </View>
      )}
    </View>
  )
}

const dotSize = isInBrowser ? 12 : 8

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
