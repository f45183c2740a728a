import {walkEverydayRoads} from './everydayRoads.ts'

walkEverydayRoads('ios')
