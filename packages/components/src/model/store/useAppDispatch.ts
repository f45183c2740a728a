import {useDispatch} from 'react-redux'
import type {AppDispatch} from './thunk'

export const useAppDispatch = () => useDispatch<AppDispatch>()
