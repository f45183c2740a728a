import {useContext, useEffect, useId, useState, useSyncExternalStore} from 'react'
import {
  PortalContext,
  type PortalMethods,
} from 'react-native-paper/lib/module/components/Portal/PortalHost'

type Layer = {host: PortalMethods; id: string}

/** The open windows, the newest last: each covers the app and those before it. */
let layers: readonly Layer[] = []
const listeners = new Set<() => void>()

const change = (next: readonly Layer[]) => {
  layers = next
  for (const listener of listeners) listener()
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Stands in an open window, for what has to be seen above all of them. */
export function WindowLayer() {
  const id = useId()
  // The context's value is a new one each time, with the same functions in it.
  const [host] = useState(useContext(PortalContext))
  useEffect(() => {
    change([...layers, {host, id}])
    return () => change(layers.filter(layer => layer.id !== id))
  }, [host, id])
  return null
}

/** Where something is drawn above every window; undefined while none is open. */
export const useTopLayer = () => useSyncExternalStore(subscribe, () => layers.at(-1))
