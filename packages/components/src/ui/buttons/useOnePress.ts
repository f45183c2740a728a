import {throttle} from 'es-toolkit/function/throttle'
import {useState} from 'react'

const createGuard = () => throttle((action: () => void) => action(), 2000, {edges: ['leading']})

/** The first press acts; those of the next two seconds don't, so that an area opens once. */
export const useOnePress = () => useState(createGuard)[0]
