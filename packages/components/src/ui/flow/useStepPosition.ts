import {useContext} from 'react'
import {GandroContext} from './GandroContext'

/** Whether a step is active, and whether the user can go back from it. */
export const useStepPosition = (screen: string) => {
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const isActive = columns[activeColumn]?.screenName === screen
  return {hasPreviousStep: isActive && activeColumn > 0, isActive, onBack}
}
