import type {rootReducer} from '@/model/root/rootReducer'

/** The whole state. Feature code only names the slices that it reads. */
export type RootState = ReturnType<typeof rootReducer>
