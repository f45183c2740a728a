import {useContext, useEffect, useId, useState, useSyncExternalStore} from 'react'
import {
  PortalContext,
  type PortalMethods,
} from 'react-native-paper/lib/module/components/Portal/PortalHost'
import {createListeners} from '@/model/store/createListeners'

type Layer = {host: PortalMethods; id: string}

/** The open windows, the newest last: each covers the app and those before it. */
let layers: readonly Layer[] = []
const listeners = createListeners()

const change = (next: readonly Layer[]) => {
  layers = next
  listeners.tell()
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
export const useTopLayer = () => useSyncExternalStore(listeners.subscribe, () => layers.at(-1))
