import {useEffect, useState} from 'react'
import type {ButtonIcon} from '../buttons/NewZorviButton'
import {nameInSet} from './iconNames'

type IconSet = Partial<Record<string, ButtonIcon>>

let iconSet: IconSet | undefined

/** All icons by name. It holds two thousand: a browser fetches it when it is first needed. */
export const useIconSet = (isNeeded: boolean) => {
  const [icons, setIcons] = useState(iconSet)
  useEffect(() => {
    if (!isNeeded || icons) return
    import('lucide-react-native/icons').then(
      loaded => setIcons((iconSet = loaded)),
      // Without a network the icon's place stays empty.
      () => undefined,
    )
  }, [icons, isNeeded])
  return icons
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
