import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useLayoutEffect, useRef, useState} from 'react'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {conflictError, refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSendingMark} from '@/ui/overlays/layers/sendingOverlay'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {isCrossed, mergeValues, withoutEdges} from './mergeValues'

type Entered<Value> = {
  /** The record's value when the user edited the field. */
  over: Value
  /** The record's value at the time of saving. If the record changes after that, it is newer. */
  savedOver?: {value: Value}
  value: Value
}
type EnteredFields<Values> = {[Field in keyof Values]?: Entered<Values[Field]>}

/** Three-way merge of a field: base, own and current value. */
type Merges<Values> = {
  [Field in keyof Values]?: (
    over: Values[Field],
    own: Values[Field],
    current: Values[Field],
  ) => Values[Field]
}

type RecordFormOptions<Values> = {
  /** The record has been deleted: the form keeps the edits but can't be saved. */
  isGone?: boolean
  /** Replaces `mergeValues` for some fields. Must be a stable reference. */
  merges?: Merges<Values>
  /** Shows an error; by default in a snackbar. */
  onRefused?: (error: unknown) => void
  /** The current record; undefined while loading. */
  record: Values | undefined
  /** Reads the latest record before saving, in case `record` is outdated. */
  readNow?: () => Promise<Values>
  /**
   * Receives only the changed fields, all fields including the changes, and the record that they are based
   * on: the back end rejects conflicts with later changes.
   */
  save: (changes: Partial<Values>, values: Values, asRead: Values) => Promise<unknown>
}

const fieldsOf = <Values extends object>(values: Values) =>
  Object.keys(values) as (keyof Values & string)[]

const showValues = <Values extends object>(
  record: Values,
  entered: EnteredFields<Values>,
  merges: Merges<Values>,
) => {
  const shown = {...record}
  for (const field of fieldsOf(entered)) {
    const own = entered[field]
    const isOutdated = own?.savedOver && !isEqual(own.savedOver.value, record[field])
    if (!own || isOutdated) continue
    if (isEqual(own.over, record[field])) shown[field] = own.value
    else if (!isEqual(own.over, own.value)) {
      const merge = merges[field] ?? mergeValues
      shown[field] = merge(own.over, own.value, record[field])
    }
  }
  return shown
}

const findChanges = <Values extends object>(record: Values, shown: Values) => {
  const changes: Partial<Values> = {}
  for (const field of fieldsOf(shown)) {
    if (!isEqual(shown[field], record[field])) changes[field] = shown[field]
  }
  return changes
}

/**
 * State of a form for a record that others may edit at the same time: edited fields are kept, the others
 * follow the record, and only changes are saved. Render the form only when `values` is defined.
 */
export const useRecordForm = <Values extends object>({
  isGone = false,
  merges = {},
  onRefused,
  readNow,
  record: liveRecord,
  save,
}: RecordFormOptions<Values>) => {
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const [entered, setEntered] = useState<EnteredFields<Values>>({})
  const [lastRecord, setLastRecord] = useState(liveRecord)
  if (liveRecord && !isEqual(liveRecord, lastRecord)) setLastRecord(liveRecord)
  const record = liveRecord ?? (isGone ? lastRecord : undefined)
  const [isSaving, setIsSaving] = useState(false)
  const [wasRefused, setWasRefused] = useState(false)
  useSendingMark(isSaving)
  const isBusy = useRef(false)
  /**
   * The stored and the new value of each saved field: the record may still show either for a while. Includes
   * failed saves, since only the response may have been lost.
   */
  const written = useRef<{[Field in keyof Values]?: readonly Values[Field][]}>({})
  /**
   * The back end has rejected the last save because of a conflict, and the user has seen the error. The next
   * press overwrites.
   */
  const knowsOfChange = useRef(false)

  const values = record && showValues(record, entered, merges)
  const unsaved = Object.fromEntries(
    fieldsOf(entered)
      .filter(field => !entered[field]?.savedOver)
      .map(field => [field, entered[field]]),
  ) as EnteredFields<Values>
  const changes: Partial<Values> = record
    ? findChanges(record, showValues(record, unsaved, merges))
    : {}
  const hasChanges = Object.keys(changes).length > 0

  // Callers may wait for something before they save, so `saveChanges` reads the latest values here.
  const latest = useRef({liveRecord, readNow, save, unsaved})
  useLayoutEffect(() => {
    latest.current = {liveRecord, readNow, save, unsaved}
  })

  const saveChanges = async () => {
    const form = latest.current
    if (!form.liveRecord) throw new FirebaseFunctionsError({code: 'not-found', message: 'deleted'})
    const now = form.readNow ? await form.readNow() : form.liveRecord
    const toSave = showValues(now, form.unsaved, merges)
    const isLost = fieldsOf(form.unsaved).some(field => {
      const own = form.unsaved[field]
      const isOwnSave = written.current[field]?.some(value =>
        isEqual(withoutEdges(value), withoutEdges(now[field])),
      )
      return own && !merges[field] && !isOwnSave && isCrossed(own.over, own.value, now[field])
    })
    if (isLost && !knowsOfChange.current) {
      // The user is shown the conflict now, so the next press overwrites.
      setEntered(current => {
        const next = {...current}
        for (const field of fieldsOf(form.unsaved)) {
          next[field] = {over: now[field], value: toSave[field]}
        }
        return next
      })
      throw conflictError()
    }
    for (const field of fieldsOf(form.unsaved)) {
      written.current[field] = [now[field], toSave[field]]
    }
    knowsOfChange.current = false
    try {
      await form.save(findChanges(now, toSave), toSave, now)
    } catch (error) {
      knowsOfChange.current = refusalKey(error) === 'shared:changedMeanwhile'
      throw error
    }
    const over = latest.current.liveRecord ?? form.liveRecord
    setEntered(current => {
      const next = {...current}
      for (const field of fieldsOf(form.unsaved)) {
        const value = toSave[field]
        const own = current[field]
        if (!own) continue
        // Text typed while saving counts as a new change.
        next[field] = isEqual(own.value, form.unsaved[field]?.value)
          ? {over: over[field], savedOver: {value: over[field]}, value}
          : {over: value, value: own.value}
      }
      return next
    })
  }

  /** Resolves to whether the changes have been saved. */
  const submit = async () => {
    if (!record || isBusy.current) return false
    isBusy.current = true
    setIsSaving(true)
    // Clears the error of an earlier attempt.
    snackbars({type: 'clear'})
    const isSaved = await saveChanges().then(
      () => true,
      (error: unknown) => {
        const payload = {
          text: t(refusalKey(error) ?? 'shared:genericErrorShort'),
          variant: 'danger',
        } as const
        if (onRefused) onRefused(error)
        else snackbars({payload, type: 'show'})
        return false
      },
    )
    isBusy.current = false
    setIsSaving(false)
    setWasRefused(!isSaved)
    return isSaved
  }

  return {
    changes,
    /** Resets the form to the record. */
    forgetChanges: () => {
      setEntered({})
      setWasRefused(false)
    },
    /**
     * Props for `LeaveGuard`. A failed save counts as unsaved, even if the record already contains the
     * changes because only the response was lost.
     */
    guard: {isArmed: hasChanges || wasRefused, isSaving},
    hasChanges,
    isSaving,
    setValue: <Field extends keyof Values>(field: Field, value: Values[Field]) => {
      if (!record) return
      setEntered(current => {
        const own = current[field]
        // Further typing keeps the base value, so that an unseen change by somebody else is still detected as
        // a conflict.
        const isUnseen =
          own && !own.savedOver && !merges[field] && isCrossed(own.over, own.value, record[field])
        return {...current, [field]: {over: isUnseen ? own.over : record[field], value}}
      })
    },
    submit,
    values,
    wasRefused,
  }
}
