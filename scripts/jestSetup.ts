import {startTranslations} from '../packages/components/src/ui/translations/startTranslations'

startTranslations()
