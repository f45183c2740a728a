import {ControlsPage} from '@zorvi/components/src/ui/gallery/ControlsPage'
import {startTranslations} from '@zorvi/components/src/ui/translations/startTranslations'

startTranslations()

export function App() {
  const group = new URLSearchParams(globalThis.location?.search).get('group') ?? undefined
  return <ControlsPage group={group} />
}
