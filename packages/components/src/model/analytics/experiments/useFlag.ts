import {useSelector} from 'react-redux'
import type {BooleanFlag} from './flags'

/** For components, where the React Compiler would cache the result of `flag.value()`. */
export const useFlag = (flag: BooleanFlag) => useSelector(() => flag.value())
