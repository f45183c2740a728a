import {useEventListener} from 'expo'
import {useVideoPlayer, VideoView} from 'expo-video'
import {useEffect, useRef, useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {PlayButton} from './PlayButton'
import {useVideoAvailability} from './useVideoAvailability'

type VideoPlayerProps = {
  autoPlay?: boolean
  /** Names the place in analytics. */
  context: string
  muted?: boolean
  onFullscreenUpdate?: (isFullscreen: boolean) => void
  onPlaybackChange?: (isPlaying: boolean) => void
  /** A picture that stands there until the video has played. */
  thumbnailUrl?: string
  videoStyle?: StyleProp<ViewStyle>
  videoType?: string
  videoUrl: string
}

const longestLoop = 20_000
/** A video element's `readyState` from which on it plays. */
const canPlay = 3

/** A video in its place; a press plays it on the full screen, and leaving that pauses it. */
export function VideoPlayer({videoType, ...props}: VideoPlayerProps) {
  const {isStreamable} = useVideoAvailability(props.videoUrl, {videoType})
  return isStreamable ? (
    <AvailableVideo {...props} key={props.videoUrl} />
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
  thumbnailUrl,
  videoStyle,
  videoUrl,
}: Omit<VideoPlayerProps, 'videoType'>) {
  const logger = useLoggingService()
  const view = useRef<VideoView>(null)
  const [isFullscreen, setIsFullscreen] = useState(false)
  const [isLoaded, setIsLoaded] = useState(false)
  const [isPlaying, setIsPlaying] = useState(false)
  const [hasPlayed, setHasPlayed] = useState(false)
  const player = useVideoPlayer(videoUrl, created => {
    created.loop = true
    created.muted = muted
    created.addListener('statusChange', ({status}) => {
      if (status !== 'readyToPlay') return
      created.loop = created.duration * 1000 < longestLoop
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
    // A browser loads the video before the player listens, and may be done by then: it says so again.
    const video = view.current?.nativeRef.current
    if (video?.readyState >= canPlay) video.dispatchEvent(new Event('canplay'))
  }, [])

  const tellPlayback = useRef(onPlaybackChange)
  useEffect(() => {
    tellPlayback.current = onPlaybackChange
  })
  useEffect(() => tellPlayback.current?.(isPlaying), [isPlaying])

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
        // The full screen is left by them.
        nativeControls={isFullscreen}
        onFullscreenEnter={() => changeFullscreen(true)}
        onFullscreenExit={() => changeFullscreen(false)}
        player={player}
        ref={view}
        style={styles.video}
      />
      {!hasPlayed && <Thumbnail uri={thumbnailUrl} />}
      {!(isLoaded && isPlaying) && (
        <PlayButton loading={!isLoaded} onPress={play} size={playSize} />
      )}
    </View>
  )
}

const Thumbnail = ({uri}: {uri?: string}) => (
  <ZorviImage style={StyleSheet.absoluteFill} uri={uri} />
)

const playSize = 50

// A browser gives a video its own size unless it is told another.
const styles = StyleSheet.create({
  video: {...StyleSheet.absoluteFill, height: '100%', width: '100%'},
})
