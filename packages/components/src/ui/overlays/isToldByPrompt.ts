import {getDefaultStore} from 'jotai'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {t} from '@/translations/translate'

/** Whether the open prompt to update the app says the same: a card or toast would only lie over it. */
export const isToldByPrompt = (text: unknown) =>
  text === t('shared:upgradeRequired') && getDefaultStore().get(ShowAppUpgradeModalAtom)
