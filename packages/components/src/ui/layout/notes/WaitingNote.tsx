import {refresh} from '@react-native-community/netinfo'
import {QueryClientContext} from '@tanstack/react-query'
import {use, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {RetryNote} from './RetryNote'

/** Milliseconds after which somebody who waits wants to know why. */
const patience = 4000
/** Milliseconds that a try shows, though nothing may come of it at once. */
const tryTime = 1000

/** Stands with every waiting look: when the wait grows long it says so, and offers another try. */
export function WaitingNote() {
  const client = use(QueryClientContext)
  const [isLong, setIsLong] = useState(false)
  const [isTrying, setIsTrying] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), patience)
    return () => clearTimeout(timer)
  }, [])
  useEffect(() => {
    if (!isTrying) return undefined
    const timer = setTimeout(() => setIsTrying(false), tryTime)
    return () => clearTimeout(timer)
  }, [isTrying])
  const tryAgain = () => {
    setIsTrying(true)
    refresh().catch(() => undefined)
    // What the database delivers comes by itself as soon as there is a line.
    void client?.refetchQueries({predicate: ({state}) => state.data === undefined, type: 'active'})
  }
  return (
    <View style={styles.place}>
      {isLong && <RetryNote isBusy={isTrying} isWaiting onRetry={tryAgain} style={styles.note} />}
    </View>
  )
}

// It lies over the waiting look: that must not move again just before the answer comes.
const styles = StyleSheet.create({
  note: {
    backgroundColor: NewPalette.bg,
    borderRadius: StyleConstants.ROUNDNESS,
    left: 0,
    position: 'absolute',
    right: 0,
    top: 0,
  },
  place: {alignSelf: 'stretch', height: 0, zIndex: 1},
})
