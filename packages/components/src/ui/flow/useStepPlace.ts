import {useContext} from 'react'
import {GandroContext} from './GandroContext'

/** Where a step stands in its flow: only the active one is seen, and only from a later one a way leads back. */
export const useStepPlace = (screen: string) => {
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const isActive = columns[activeColumn]?.screenName === screen
  return {hasWayBack: isActive && activeColumn > 0, isActive, onBack}
}
