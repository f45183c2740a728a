import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {createListeners} from '@/model/store/createListeners'
import type {GandroColumn} from './GandroColumn'

export type FlowPosition = {
  /** Index in `columns`; -1 before the first step is shown. */
  activeColumn: number
  /** Every declared step, in order. */
  availableColumns: readonly GandroColumn[]
  /** The steps shown so far. After a step back, the ones left behind are still among them. */
  columns: readonly GandroColumn[]
  /** -1 until the steps are registered, then the number of times the flow advanced. */
  totalColumns: number
}

type FlowSettings = {
  closeKeyboard: () => void
  /** Names the flow in its events. */
  context: string
  contextData?: object
  logger: Pick<LoggingService, 'logError' | 'logEvent'>
  onComplete?: (data?: object) => void
  onDismiss?: (completed: boolean) => void
  onError?: (error: unknown) => void
  /** A closed flow forgets its steps and its place. */
  resetFlow: boolean
}

export const unregisteredPosition: FlowPosition = {
  activeColumn: -1,
  availableColumns: [],
  columns: [],
  totalColumns: -1,
}

/** The new step is drawn beside the old one first, so that there is something to slide to. */
const ADVANCE_DELAY_MS = 100

/** Leads through an ordered list of steps, each of which decides itself whether it applies. */
export class StepFlow {
  private hasStarted = false
  private readonly listeners = createListeners()
  /** The advance under way. One at a time; going back or closing the flow calls it off. */
  private pendingAdvance: symbol | undefined
  private position = unregisteredPosition
  private settings: FlowSettings

  constructor(settings: FlowSettings) {
    this.settings = settings
  }

  updateSettings(settings: FlowSettings) {
    this.settings = settings
  }

  readonly subscribe = this.listeners.subscribe

  readonly getPosition = () => this.position

  readonly register = (availableColumns: readonly GandroColumn[]) =>
    this.moveTo({availableColumns, totalColumns: 0})

  /** Shows the first step; a flow does so once in its lifetime. */
  readonly start = () => {
    if (this.hasStarted) return
    this.hasStarted = true
    void this.next()
  }

  /**
   * Moves to the next step that applies, or completes the flow and resolves to true. A step that says
   * who it is moves only from its own place: what it waited for may come when it lies behind.
   */
  readonly next = async (data?: object, fromScreen?: string): Promise<boolean> => {
    if (this.pendingAdvance) return false
    if (fromScreen !== undefined && fromScreen !== this.currentScreen()) return false
    const advance = Symbol('advance')
    this.pendingAdvance = advance
    const {closeKeyboard, context, contextData, logger} = this.settings
    const screen = this.currentScreen()
    closeKeyboard()

    let nextColumn: GandroColumn | undefined
    try {
      nextColumn = await this.findNextColumn({...contextData, ...data})
    } catch (error) {
      if (this.pendingAdvance !== advance) return false
      this.pendingAdvance = undefined
      logger.logError(error, 'zorvi onNext failed', {context, screen})
      this.settings.onError?.(error)
      return false
    }
    if (this.pendingAdvance !== advance) return false

    const {activeColumn, columns, totalColumns} = this.position
    if (!nextColumn) {
      logger.logEvent(AnalyticsEvent.Flow_Complete, {
        context,
        screen,
        totalColumns: totalColumns + 1,
      })
      this.settings.onComplete?.(data)
      this.dismiss(true)
      return true
    }

    logger.logEvent(AnalyticsEvent.Flow_Next, {context, nextScreen: nextColumn.screenName, screen})
    this.moveTo({columns: [...columns.slice(0, activeColumn + 1), nextColumn]})
    setTimeout(() => {
      if (this.pendingAdvance !== advance) return
      this.pendingAdvance = undefined
      this.moveTo({activeColumn: activeColumn + 1, totalColumns: totalColumns + 1})
    }, ADVANCE_DELAY_MS)
    return false
  }

  readonly back = () => {
    const {closeKeyboard, context, logger} = this.settings
    logger.logEvent(AnalyticsEvent.Flow_Back, {context, screen: this.currentScreen()})
    closeKeyboard()
    const {activeColumn} = this.position
    if (activeColumn <= 0) {
      this.dismiss(false)
      return
    }
    this.pendingAdvance = undefined
    this.moveTo({activeColumn: activeColumn - 1})
  }

  readonly dismiss = (completed: boolean) => {
    const {closeKeyboard, context, logger, onDismiss, resetFlow} = this.settings
    if (!completed) {
      logger.logEvent(AnalyticsEvent.Flow_Dismiss, {context, screen: this.currentScreen()})
    }
    closeKeyboard()
    this.pendingAdvance = undefined
    if (resetFlow) this.moveTo(unregisteredPosition)
    onDismiss?.(completed)
  }

  private currentScreen() {
    return this.position.columns[this.position.activeColumn]?.screenName ?? ''
  }

  /** Asks one step at a time: a later one is not even asked when an earlier one applies. */
  private async findNextColumn(data: object) {
    const {availableColumns} = this.position
    const screen = this.currentScreen()
    const start = availableColumns.findIndex(({screenName}) => screenName === screen) + 1
    for (const column of availableColumns.slice(start)) {
      if (await column.shouldShow(data)) return column
    }
    return undefined
  }

  private moveTo(change: Partial<FlowPosition>) {
    this.position = {...this.position, ...change}
    this.listeners.tell()
  }
}
