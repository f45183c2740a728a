import {refresh} from '@react-native-community/netinfo'
import {type QueryClient, QueryClientContext, type QueryFilters} from '@tanstack/react-query'
import {use, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {RetryNote} from './RetryNote'

/** After this many ms, the user is told that loading takes long. */
const slowLoadingDelay = 4000
/** The retry button shows a spinner for at least this many ms. */
const minSpinnerTime = 1000

const missingData: QueryFilters = {predicate: ({state}) => state.data === undefined, type: 'active'}

/** React Query would otherwise wait for the running requests, which may have lost their connection. */
const restartQueries = async (client: QueryClient) => {
  await client.cancelQueries(missingData)
  await client.refetchQueries(missingData)
}

/** Part of each loading screen: after a while, tells the user that loading takes long and offers a retry. */
export function SlowLoadingNote() {
  const client = use(QueryClientContext)
  const [isLong, setIsLong] = useState(false)
  const [isRetrying, setIsRetrying] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), slowLoadingDelay)
    return () => clearTimeout(timer)
  }, [])
  useEffect(() => {
    if (!isRetrying) return undefined
    const timer = setTimeout(() => setIsRetrying(false), minSpinnerTime)
    return () => clearTimeout(timer)
  }, [isRetrying])
  const handleRetry = () => {
    setIsRetrying(true)
    refresh().catch(() => undefined)
    // Database listeners recover by themselves once there is a connection.
    if (client) void restartQueries(client)
  }
  return (
    <View style={styles.place}>
      {isLong && (
        <RetryNote isBusy={isRetrying} isWaiting onRetry={handleRetry} style={styles.note} />
      )}
    </View>
  )
}

// Positioned absolutely, so that the loading screen doesn't move when the note appears.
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
