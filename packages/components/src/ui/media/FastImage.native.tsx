import {Image, type ImageRef} from 'expo-image'
import {useEffect, useState} from 'react'
import {type ImageStyle, Platform, type StyleProp} from 'react-native'
import {isLocalAddress} from '@/model/media/mediaRecords'

export type FastImageProps = {
  blurRadius?: number
  onError?: () => void
  /** Receives the image's size in pixels. Not called for cropped files on an iPhone. */
  onLoad?: (size: {height: number; width: number}) => void
  priority?: 'high' | 'low' | 'normal'
  /** Identifies the image, for lists that recycle rows and for photos whose URL changes. */
  recyclingKey?: string
  resizeMode: 'contain' | 'cover'
  source: number | {uri?: string}
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
}

/** The longer side in pixels, for a third of a tablet's width. */
const previewSide = 1000

/**
 * Loads a smaller version of a picked photo. Undefined while it loads, and null if that fails. With
 * `enforceEarlyResizing`, iOS would make the whole photo fit into its view, which blurs a cropped one.
 */
const usePreview = (uri: string | undefined) => {
  const [loaded, setLoaded] = useState<{image: ImageRef | null; uri: string}>()
  useEffect(() => {
    if (!uri) return undefined
    let isCurrent = true
    const loading = Image.loadAsync(uri, {maxHeight: previewSide, maxWidth: previewSide}).catch(
      () => null,
    )
    void loading.then(image => isCurrent && setLoaded({image, uri}))
    return () => {
      isCurrent = false
      void loading.then(image => image?.release())
    }
  }, [uri])
  return loaded?.uri === uri ? loaded?.image : undefined
}

/** Unlike React Native's Image, caches images on disk and supports SVG. */
export function FastImage({onLoad, recyclingKey, resizeMode, source, ...props}: FastImageProps) {
  const uri = typeof source === 'number' ? undefined : source.uri
  // A preview of a GIF isn't animated.
  const isPhoto = uri?.startsWith('file:') && !/\.gif$/i.test(uri)
  const needsPreview = Platform.OS === 'ios' && resizeMode === 'cover' && isPhoto
  const preview = usePreview(needsPreview ? uri : undefined)
  return (
    <Image
      {...props}
      cachePolicy="memory-disk"
      contentFit={resizeMode}
      // Otherwise, iOS decodes picked photos in their original size, each of which takes up to 200 MB.
      enforceEarlyResizing={isLocalAddress(uri)}
      onLoad={onLoad && (({source: {height, width}}) => onLoad({height, width}))}
      // Without a key, a recycled row briefly shows the previous row's image.
      recyclingKey={recyclingKey ?? uri}
      source={needsPreview && preview !== null ? preview : source}
    />
  )
}
