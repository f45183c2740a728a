import {useEffect, useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {nameInSet} from './iconNames'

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
    readers.tell()
  }
  import('lucide-react-native/icons').then(finish, () => {
    finish()
    // Without a network the icons' places stay empty until it is back.
    globalThis.addEventListener?.('online', loadIconSet, {once: true})
  })
}

/** All icons by name. It holds two thousand: a browser fetches it when it is first needed. */
export const useIconSet = (isNeeded: boolean) => {
  useEffect(() => {
    if (isNeeded) loadIconSet()
  }, [isNeeded])
  return useSyncExternalStore(readers.subscribe, () => iconSet)
}

/**
 * The icon that a record names: null for a name that the set lacks, undefined until the set is there.
 */
export const useNamedIcon = (name = '') => {
  const icons = useIconSet(name !== '')
  if (!name) return null
  const key = nameInSet(name)
  return icons && (Object.hasOwn(icons, key) ? icons[key] : null)
}
