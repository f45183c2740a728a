import {useContext, useEffect, useId, useState, useSyncExternalStore} from 'react'
import {
  PortalContext,
  type PortalMethods,
} from 'react-native-paper/lib/module/components/Portal/PortalHost'
import {createListeners} from '@/model/store/createListeners'

type Layer = {host: PortalMethods; id: string}

/** On phones the app itself, then the open modals, newest last. Each covers those before it. */
let layers: readonly Layer[] = []
const listeners = createListeners()

const change = (next: readonly Layer[]) => {
  layers = next
  listeners.notify()
}

/** Registers the surrounding portal host, so that `useTopLayer` can return the topmost one. */
export function ModalLayer() {
  const id = useId()
  // Stored in state, because the context's value is a new object on each render, with the same functions.
  const [host] = useState(useContext(PortalContext))
  useEffect(() => {
    change([...layers, {host, id}])
    return () => change(layers.filter(layer => layer.id !== id))
  }, [host, id])
  return null
}

/** The topmost layer; undefined in browsers if no modal is open. */
export const useTopLayer = () => useSyncExternalStore(listeners.subscribe, () => layers.at(-1))
