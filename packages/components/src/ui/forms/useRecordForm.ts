import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useLayoutEffect, useRef, useState} from 'react'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {conflictError, refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSendingMark} from '@/ui/overlays/layers/sendingWindow'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {isCrossed, mergeValues, withoutEdges} from './mergeValues'

type Entered<Value> = {
  /** What the record held when the value was entered. */
  over: Value
  /** What the record held when the value was saved: as soon as that changes, the record is newer. */
  savedOver?: {value: Value}
  value: Value
}
type EnteredFields<Values> = {[Field in keyof Values]?: Entered<Values[Field]>}

/** Joins what was entered over one value with what the record has become meanwhile. */
type Merges<Values> = {
  [Field in keyof Values]?: (
    over: Values[Field],
    own: Values[Field],
    current: Values[Field],
  ) => Values[Field]
}

type RecordFormOptions<Values> = {
  /** Somebody has deleted the record: the form stays with what was entered, and can't be saved. */
  isGone?: boolean
  /** For fields that are not joined as `mergeValues` does it. Stays the same. */
  merges?: Merges<Values>
  /** Tells a refusal where the person looks; by default a short note at the window's edge. */
  onRefused?: (error: unknown) => void
  /** The live record's fields; nothing while they are on their way. */
  record: Values | undefined
  /** Reads the record anew where `record` may lag behind it: a save sends what was changed over that. */
  readNow?: () => Promise<Values>
  /**
   * Gets the changed fields alone, all fields as they are with the changes, and the record as it was read:
   * the back end refuses what somebody else has changed since.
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
 * A form over a record that others may change meanwhile: what was touched stays, the rest follows the
 * record, and a save sends the changes alone. Draw no form before `values` are there.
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
   * What a save has put in the place of what: the record may show either for a while. Also a save whose
   * answer got lost may have been done.
   */
  const written = useRef<{[Field in keyof Values]?: readonly Values[Field][]}>({})
  /** The back end has refused the last save, and they were told: the next press saves. */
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

  // Whoever waited for something before the save sends what the form holds by then.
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
      // They know of it now: the next press saves.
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
        // What was typed during the save is a change of its own.
        next[field] = isEqual(own.value, form.unsaved[field]?.value)
          ? {over: over[field], savedOver: {value: over[field]}, value}
          : {over: value, value: own.value}
      }
      return next
    })
  }

  /** Answers whether the changes are saved. */
  const submit = async () => {
    if (!record || isBusy.current) return false
    isBusy.current = true
    setIsSaving(true)
    // What was said of an earlier try is over.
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
    /** Leaves the form as the record has it. */
    forgetChanges: () => {
      setEntered({})
      setWasRefused(false)
    },
    /**
     * For the form's `LeaveGuard`, and for a "Save" that comes and goes: a refused save is as unsaved as a
     * change, which the record may still show for a moment, or show by now where only the answer got lost.
     */
    guard: {isArmed: hasChanges || wasRefused, isSaving},
    hasChanges,
    isSaving,
    setValue: <Field extends keyof Values>(field: Field, value: Values[Field]) => {
      if (!record) return
      setEntered(current => {
        const own = current[field]
        // Typing on shows nobody what somebody else has written there meanwhile.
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
