import {getDefaultStore} from 'jotai'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {t} from '@/translations/translate'

/** Whether the prompt to update the app is open and already shows this text. */
export const isShownByUpdatePrompt = (text: unknown) =>
  text === t('shared:upgradeRequired') && getDefaultStore().get(ShowAppUpgradeModalAtom)
