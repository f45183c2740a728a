import {useEffect, useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {toLucideIconName} from './iconNames'

type IconSet = Partial<Record<string, ButtonIcon>>

let iconSet: IconSet | undefined
let isLoading = false
const readers = createListeners()

const loadIconSet = () => {
  if (iconSet || isLoading) return
  isLoading = true
  const finish = (loaded?: IconSet) => {
    isLoading = false
    iconSet = loaded
    readers.notify()
  }
  import('lucide-react-native/icons').then(finish, () => {
    finish()
    // Retries when the network is back; until then, the icons' places stay empty.
    globalThis.addEventListener?.('online', loadIconSet, {once: true})
  })
}

/** All Lucide icons by name. The set is large, so it is loaded when first needed. */
export const useIconSet = (hasOpened: boolean) => {
  useEffect(() => {
    if (hasOpened) loadIconSet()
  }, [hasOpened])
  return useSyncExternalStore(readers.subscribe, () => iconSet)
}

/** The icon with a name from a record: null for an unknown name, undefined while the icon set is loading. */
export const useNamedIcon = (name = '') => {
  const icons = useIconSet(name !== '')
  if (!name) return null
  const key = toLucideIconName(name)
  return icons && (Object.hasOwn(icons, key) ? icons[key] : null)
}
