import {join} from 'node:path'
import {root} from '../../../scripts/run.ts'

export type Platform = 'android' | 'ios'

export const libraries = join(root, 'node_modules')
