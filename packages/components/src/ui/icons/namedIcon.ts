import type {ButtonIcon} from '../buttons/NewZorviButton'

/** By name, as "PartyPopper". They are many: the list of them loads when first asked for. */
const iconSet = (): Partial<Record<string, ButtonIcon>> => require('lucide-react-native/icons')

/** The icon that a record names, if there is one. */
export const namedIcon = (name: string) => {
  const icons = iconSet()
  return Object.hasOwn(icons, name) ? icons[name] : undefined
}
