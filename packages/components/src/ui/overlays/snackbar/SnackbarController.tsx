import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Sparkles from 'lucide-react-native/icons/sparkles'
import {type RefObject, useContext, useEffect, useId, useRef, useState} from 'react'
import {type HostInstance, Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {measureBottomBars} from '@/ui/layout/bottomBars'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PureDismissableTip} from '@/ui/tips/PureDismissableTip'
import {useHasOverlayInFront} from '../layers/openOverlays'
import {useSnackbarDispatch, useSnackbarState} from './SnackbarContext'
import {SnackbarHosts} from './SnackbarHosts'
import type {SnackbarOptions} from './snackbarOptions'
import {placeSnackbar} from './snackbarPlacement'

const variantIcon = (variant?: string): ButtonIcon | undefined => {
  if (variant === 'danger') return CircleAlert
  return variant === 'dark' || variant === 'vibrant' ? Sparkles : undefined
}

type ControllerProps = {
  /** Inside a modal, which covers the whole window. */
  isInModal?: boolean
  isLowest?: boolean
  /** The open sheet: the snackbar appears above it, so that it doesn't cover its buttons. */
  sheet?: RefObject<HostInstance | null>
}

/**
 * Renders the provider's current snackbar. Each modal and sheet has its own controller; only the newest
 * renders, so that the snackbar shows and counts once.
 */
export function SnackbarController({isInModal = false, isLowest = false, sheet}: ControllerProps) {
  const id = useId()
  const {ids, setIds} = useContext(SnackbarHosts)
  const {current} = useSnackbarState()
  useEffect(() => {
    setIds(others => (isLowest ? [id, ...others] : [...others, id]))
    return () => setIds(all => all.filter(other => other !== id))
  }, [id, isLowest, setIds])

  return current && ids.at(-1) === id ? (
    <SnackbarCard isInModal={isInModal} sheet={sheet} snackbar={current} />
  ) : null
}

const gapAboveBar = 8

/** In browsers, the text is already announced by `useAnnouncement`. */
const message: object | undefined =
  Platform.OS === 'web' ? {'aria-live': 'off', role: 'status'} : liveRegion

type CardSize = {height: number; width: number}
type Edge = ReturnType<typeof placeSnackbar>

type SnackbarCardProps = Pick<ControllerProps, 'sheet'> & {
  isInModal: boolean
  snackbar: SnackbarOptions
}

function SnackbarCard({isInModal, sheet, snackbar}: SnackbarCardProps) {
  const {
    anchorRef,
    autoDismissTimeoutMs: _time,
    offset,
    onCompleted,
    position,
    style,
    variant,
    ...tip
  } = snackbar
  useAnnouncement([tip.header, tip.text].filter(Boolean).join('\n'))
  const dispatch = useSnackbarDispatch()
  const {bottom, top} = useSafeAreaInsets()
  const {height: windowHeight} = useWindowDimensions()
  const area = useRef<HostInstance>(null)
  const isAboveOverlay = useHasOverlayInFront() && !isInModal
  const [size, setSize] = useState<CardSize | null>(null)
  // The snackbar is invisible until it is measured and positioned.
  const [edge, setEdge] = useState<Edge | null>(null)

  useEffect(() => {
    if (!size) return
    const surroundings = {
      cardHeight: size.height,
      insets: {bottom, top},
      offset,
      position,
      windowHeight,
    }
    const anchor = anchorRef?.current ?? sheet?.current
    if (!anchor && isAboveOverlay) {
      setEdge(placeSnackbar(surroundings))
      return
    }
    if (!anchor) {
      const bottomEdge = {height: size.height + StyleConstants.SPACING, isInModal, windowHeight}
      measureBottomBars(bottomEdge, height => {
        const spaceNeeded = height && height + gapAboveBar
        setEdge(
          placeSnackbar({...surroundings, insets: {bottom: Math.max(bottom, spaceNeeded), top}}),
        )
      })
      return
    }
    anchor.measureInWindow((_x, y, _width, height) => {
      const inWindow = placeSnackbar({...surroundings, anchor: {height, y}})
      // `top` is relative to the snackbar's parent, which may not start at the top of the window.
      area.current?.measureInWindow((_areaX, areaY) =>
        setEdge('top' in inWindow ? {top: inWindow.top - areaY} : inWindow),
      )
    })
  }, [
    anchorRef,
    bottom,
    isInModal,
    isAboveOverlay,
    offset,
    position,
    sheet,
    size,
    top,
    windowHeight,
  ])

  const close = () => {
    dispatch({type: 'clear'})
    onCompleted?.()
  }

  return (
    <View {...message} ref={area} style={styles.area}>
      <PureDismissableTip
        Icon={variantIcon(variant)}
        maxImpressions={null}
        {...tip}
        closed={false}
        onLayout={({nativeEvent}) => setSize(nativeEvent.layout)}
        setClosed={close}
        style={[
          edge,
          styles.card,
          {opacity: edge ? 1 : 0, transform: [{translateX: -(size?.width ?? 0) / 2}]},
          style,
        ]}
        variant={variant}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  area: {...StyleSheet.absoluteFill, pointerEvents: 'box-none'},
  card: {
    left: '50%',
    maxWidth: 500,
    paddingHorizontal: StyleConstants.SPACING,
    position: 'absolute',
    width: '100%',
  },
})
