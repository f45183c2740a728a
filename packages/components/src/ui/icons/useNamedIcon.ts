import {useEffect, useState} from 'react'
import type {ButtonIcon} from '../buttons/NewZorviButton'

type IconSet = Partial<Record<string, ButtonIcon>>

let iconSet: IconSet | undefined

/** Some records write "party-popper", and the set has "PartyPopper". */
const nameInSet = (name: string) =>
  name.replace(/(?:^|-)(.)/g, (_, first: string) => first.toUpperCase())

/**
 * The icon that a record names, as "PartyPopper" or "party-popper": null for a name that the set lacks, undefined
 * until the set is there. It holds two thousand: a browser fetches it when the first is asked for.
 */
export const useNamedIcon = (name = '') => {
  const [icons, setIcons] = useState(iconSet)
  useEffect(() => {
    if (!name || icons) return
    import('lucide-react-native/icons').then(
      loaded => setIcons((iconSet = loaded)),
      // Without a network the icon's place stays empty.
      () => undefined,
    )
  }, [icons, name])
  if (!name) return null
  const key = nameInSet(name)
  return icons && (Object.hasOwn(icons, key) ? icons[key] : null)
}
