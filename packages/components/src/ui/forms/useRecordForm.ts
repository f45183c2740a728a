import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useLayoutEffect, useRef, useState} from 'react'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {conflictError, refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {isConflict, mergeValues, trimText} from './mergeValues'

type EditedField<Value> = {
  /** The record's value when the user edited the field. */
  base: Value
  /** The record's value at the time of saving. If the record changes after that, it is newer. */
  recordWhenSaved?: {value: Value}
  value: Value
}
type EditedFields<Values> = {[Field in keyof Values]?: EditedField<Values[Field]>}

/** Three-way merge of a field: base, own and current value. */
type Merges<Values> = {
  [Field in keyof Values]?: (
    base: Values[Field],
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
  onSaveError?: (error: unknown) => void
  /** The current record; undefined while loading. */
  record: Values | undefined
  /** Reads the latest record before saving, in case `record` is outdated. */
  readLatest?: () => Promise<Values>
  /**
   * Receives only the changed fields, all fields including the changes, and the record that they are based
   * on: the back end rejects conflicts with later changes.
   */
  save: (changes: Partial<Values>, values: Values, baseValues: Values) => Promise<unknown>
}

const fieldsOf = <Values extends object>(values: Values) =>
  Object.keys(values) as (keyof Values & string)[]

const mergeRecord = <Values extends object>(
  record: Values,
  edits: EditedFields<Values>,
  merges: Merges<Values>,
) => {
  const shown = {...record}
  for (const field of fieldsOf(edits)) {
    const own = edits[field]
    const isOutdated = own?.recordWhenSaved && !isEqual(own.recordWhenSaved.value, record[field])
    if (!own || isOutdated) continue
    if (isEqual(own.base, record[field])) shown[field] = own.value
    else if (!isEqual(own.base, own.value)) {
      const merge = merges[field] ?? mergeValues
      shown[field] = merge(own.base, own.value, record[field])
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
  onSaveError,
  readLatest,
  record: liveRecord,
  save,
}: RecordFormOptions<Values>) => {
  const dispatchSnackbar = useSnackbarDispatch()
  const {t} = useTranslation()
  const [edits, setEdits] = useState<EditedFields<Values>>({})
  const [lastRecord, setLastRecord] = useState(liveRecord)
  if (liveRecord && !isEqual(liveRecord, lastRecord)) setLastRecord(liveRecord)
  const record = liveRecord ?? (isGone ? lastRecord : undefined)
  const [isSaving, setIsSaving] = useState(false)
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  useMarkSending(isSaving)
  const isBusy = useRef(false)
  /**
   * The stored and the new value of each saved field: the record may still show either for a while. Includes
   * failed saves, since only the response may have been lost.
   */
  const savedValues = useRef<{[Field in keyof Values]?: readonly Values[Field][]}>({})
  /**
   * The back end has rejected the last save because of a conflict, and the user has seen the error. The next
   * press overwrites.
   */
  const hasSeenConflict = useRef(false)

  const values = record && mergeRecord(record, edits, merges)
  const unsaved = Object.fromEntries(
    fieldsOf(edits)
      .filter(field => !edits[field]?.recordWhenSaved)
      .map(field => [field, edits[field]]),
  ) as EditedFields<Values>
  const changes: Partial<Values> = record
    ? findChanges(record, mergeRecord(record, unsaved, merges))
    : {}
  const hasChanges = Object.keys(changes).length > 0

  // Callers may wait for something before they save, so `saveChanges` reads the latest values here.
  const latest = useRef({liveRecord, readLatest, save, unsaved})
  useLayoutEffect(() => {
    latest.current = {liveRecord, readLatest, save, unsaved}
  })

  const saveChanges = async () => {
    const form = latest.current
    if (!form.liveRecord) throw new FirebaseFunctionsError({code: 'not-found', message: 'deleted'})
    const latestRecord = form.readLatest ? await form.readLatest() : form.liveRecord
    const toSave = mergeRecord(latestRecord, form.unsaved, merges)
    const hasConflict = fieldsOf(form.unsaved).some(field => {
      const own = form.unsaved[field]
      const isOwnSave = savedValues.current[field]?.some(value =>
        isEqual(trimText(value), trimText(latestRecord[field])),
      )
      return (
        own && !merges[field] && !isOwnSave && isConflict(own.base, own.value, latestRecord[field])
      )
    })
    if (hasConflict && !hasSeenConflict.current) {
      // The user is shown the conflict now, so the next press overwrites.
      setEdits(current => {
        const next = {...current}
        for (const field of fieldsOf(form.unsaved)) {
          next[field] = {base: latestRecord[field], value: toSave[field]}
        }
        return next
      })
      throw conflictError()
    }
    for (const field of fieldsOf(form.unsaved)) {
      savedValues.current[field] = [latestRecord[field], toSave[field]]
    }
    hasSeenConflict.current = false
    try {
      await form.save(findChanges(latestRecord, toSave), toSave, latestRecord)
    } catch (error) {
      hasSeenConflict.current = refusalKey(error) === 'shared:changedMeanwhile'
      throw error
    }
    const base = latest.current.liveRecord ?? form.liveRecord
    setEdits(current => {
      const next = {...current}
      for (const field of fieldsOf(form.unsaved)) {
        const value = toSave[field]
        const own = current[field]
        if (!own) continue
        // Text typed while saving counts as a new change.
        next[field] = isEqual(own.value, form.unsaved[field]?.value)
          ? {base: base[field], recordWhenSaved: {value: base[field]}, value}
          : {base: value, value: own.value}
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
    dispatchSnackbar({type: 'clear'})
    const isSaved = await saveChanges().then(
      () => true,
      (error: unknown) => {
        const payload = {
          text: t(refusalKey(error) ?? 'shared:genericErrorShort'),
          variant: 'danger',
        } as const
        if (onSaveError) onSaveError(error)
        else dispatchSnackbar({payload, type: 'show'})
        return false
      },
    )
    isBusy.current = false
    setIsSaving(false)
    setHasSaveFailed(!isSaved)
    return isSaved
  }

  return {
    changes,
    /**
     * Props for `LeaveGuard`. A failed save counts as unsaved, even if the record already contains the
     * changes because only the response was lost.
     */
    guard: {hasUnsavedChanges: hasChanges || hasSaveFailed, isSaving},
    hasChanges,
    isSaving,
    /** Resets the form to the record. */
    resetChanges: () => {
      setEdits({})
      setHasSaveFailed(false)
    },
    setValue: <Field extends keyof Values>(field: Field, value: Values[Field]) => {
      if (!record) return
      setEdits(current => {
        const own = current[field]
        // Further typing keeps the base value, so that an unseen change by somebody else is still detected as
        // a conflict.
        const isUnseenConflict =
          own &&
          !own.recordWhenSaved &&
          !merges[field] &&
          isConflict(own.base, own.value, record[field])
        return {...current, [field]: {base: isUnseenConflict ? own.base : record[field], value}}
      })
    },
    submit,
    values,
    hasSaveFailed,
  }
}
