import {createContext, useContext} from 'react'
import {LoggingService} from './LoggingService'

/** The default service has no loggers, so components also work without a provider. */
export const LoggingContext = createContext(new LoggingService())

export const useLoggingService = () => useContext(LoggingContext)
