import type {rootReducer} from '@/model/root/rootReducer'

/** The whole state. An area's own code names only the slices that it reads. */
export type RootState = ReturnType<typeof rootReducer>
