import {useEventListener} from 'expo'
import {useVideoPlayer, VideoView} from 'expo-video'
import {type RefObject, useContext, useEffect, useRef, useState} from 'react'
import {Platform, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {withSystemWindow} from '@/model/device/systemWindows'
import {isLocalAddress} from '@/model/media/mediaRecords'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {PlayButton} from './PlayButton'
import {useVideoAvailability} from './useVideoAvailability'

type VideoPlayerProps = {
  autoPlay?: boolean
  /** The screen's name in analytics. */
  context: string
  muted?: boolean
  onFullscreenUpdate?: (isFullscreen: boolean) => void
  onPlaybackChange?: (isPlaying: boolean) => void
  /** Shown until the video has played. */
  thumbnailUrl?: string
  videoStyle?: StyleProp<ViewStyle>
  videoType?: string
  videoUrl: string
}

const maxLoopDuration = 20_000
/** In bytes. Android would otherwise use up to 144 MB of the app's memory. */
const maxBufferBytes = 32 * 2 ** 20
/** HTMLMediaElement.HAVE_FUTURE_DATA */
const haveFutureData = 3

/** An inline video. Pressing it plays it full-screen; leaving full-screen pauses it. */
export function VideoPlayer({videoType, videoUrl: currentUrl, ...props}: VideoPlayerProps) {
  // When a video's upload ends, its URL changes, which would interrupt the user who is watching the local file.
  const [loadedUrl, setLoadedUrl] = useState(currentUrl)
  const videoUrl = isLocalAddress(loadedUrl) ? loadedUrl : currentUrl
  const {isStreamable} = useVideoAvailability(videoUrl, {videoType})
  const [retryCount, setRetryCount] = useState(0)
  const retry = () => {
    // Some browsers can play only the stored video.
    setLoadedUrl(currentUrl)
    setRetryCount(retryCount + 1)
  }
  return isStreamable ? (
    <AvailableVideo
      {...props}
      key={`${retryCount} ${videoUrl}`}
      onRetry={retry}
      videoUrl={videoUrl}
    />
  ) : (
    <View style={props.videoStyle}>
      <Thumbnail uri={props.thumbnailUrl} />
      <PlayButton loading size={playSize} />
    </View>
  )
}

function AvailableVideo({
  autoPlay = false,
  context,
  muted = false,
  onFullscreenUpdate,
  onPlaybackChange,
  onRetry,
  thumbnailUrl,
  videoStyle,
  videoUrl,
}: Omit<VideoPlayerProps, 'videoType'> & {onRetry: () => void}) {
  const logger = useLoggingService()
  const view = useRef<VideoView>(null)
  const [hasFailed, setHasFailed] = useState(false)
  const [isFullscreen, setIsFullscreen] = useState(false)
  const [isLoaded, setIsLoaded] = useState(false)
  const [isPlaying, setIsPlaying] = useState(false)
  const [hasPlayed, setHasPlayed] = useState(false)
  useExitWhenCovered(view, isFullscreen)
  const player = useVideoPlayer(videoUrl, created => {
    created.bufferOptions = {maxBufferBytes}
    created.loop = true
    created.muted = muted
    created.addListener('statusChange', ({status}) => {
      setHasFailed(status === 'error')
      if (status !== 'readyToPlay') return
      created.loop = created.duration * 1000 < maxLoopDuration
      setIsLoaded(true)
    })
    if (autoPlay) created.play()
  })

  useEventListener(player, 'playingChange', ({isPlaying: plays}) => {
    setIsPlaying(plays)
    if (plays) setHasPlayed(true)
    if (autoPlay) return
    logger.logEvent(plays ? AnalyticsEvent.Video_PlayStart : AnalyticsEvent.Video_PlayStop, {
      context,
      durationMillis: player.duration * 1000,
      url: getLoggableUri(videoUrl),
    })
  })

  useEffect(() => {
    // A browser may have loaded the video before the player added its listeners. Repeats the
    // `canplay` event for them.
    const video = view.current?.nativeRef.current
    if (video?.readyState >= haveFutureData) video.dispatchEvent(new Event('canplay'))
  }, [])

  const onPlaybackChangeRef = useRef(onPlaybackChange)
  useEffect(() => {
    onPlaybackChangeRef.current = onPlaybackChange
  })
  useEffect(() => onPlaybackChangeRef.current?.(isPlaying), [isPlaying])

  const changeFullscreen = (isEntered: boolean) => {
    setIsFullscreen(isEntered)
    if (!isEntered) player.pause()
    onFullscreenUpdate?.(isEntered)
  }
  const play = async () => {
    await view.current?.enterFullscreen()
    player.play()
  }

  return (
    <View style={videoStyle}>
      <VideoView
        contentFit="contain"
        // They contain the button that leaves full-screen.
        nativeControls={isFullscreen}
        onFullscreenEnter={() => changeFullscreen(true)}
        onFullscreenExit={() => changeFullscreen(false)}
        player={player}
        ref={view}
        style={styles.video}
      />
      {!hasPlayed && <Thumbnail uri={thumbnailUrl} />}
      {hasFailed ? (
        <View style={styles.failure}>
          <RetryNote onRetry={onRetry} style={styles.note} />
        </View>
      ) : (
        !(isLoaded && isPlaying) && (
          <PlayButton loading={!isLoaded} onPress={play} size={playSize} />
        )
      )}
    </View>
  )
}

/**
 * iOS keeps a full-screen video in front when a notification opens another screen, and can't close a modal below
 * it. So the video leaves full-screen first.
 */
const useExitWhenCovered = (view: RefObject<VideoView | null>, isFullscreen: boolean) => {
  const isInView = useContext(ScreenInViewContext)
  const isInFront = isFullscreen && Platform.OS === 'ios'
  useEffect(() => {
    if (!isInFront) return undefined
    let close = () => {}
    void withSystemWindow(
      () =>
        new Promise<void>(resolve => {
          close = resolve
        }),
    )
    return () => close()
  }, [isInFront])
  useEffect(() => {
    if (isInFront && !isInView) void view.current?.exitFullscreen()
  }, [isInFront, isInView, view])
}

const Thumbnail = ({uri}: {uri?: string}) => (
  <ZorviImage style={StyleSheet.absoluteFill} uri={uri} />
)

const playSize = 50

const styles = StyleSheet.create({
  failure: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  note: {
    backgroundColor: NewPalette.bg,
    borderRadius: StyleConstants.ROUNDNESS,
    padding: StyleConstants.SPACING,
  },
  // Without a size, browsers use the video's own.
  video: {...StyleSheet.absoluteFill, height: '100%', width: '100%'},
})
