import {isEqual} from 'es-toolkit/predicate/isEqual'
import {useRef, useState} from 'react'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {refusalKey} from '@/model/data/calls/refusals'
import {useTranslation} from '@/translations/useTranslation'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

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
  /** For fields that hold many things, of which others may change another one. Stays the same. */
  merges?: Merges<Values>
  /** Tells a refusal where the person looks; by default a short note at the window's edge. */
  onRefused?: (error: unknown) => void
  /** The live record's fields; nothing while they are on their way. */
  record: Values | undefined
  /** Gets the changed fields alone. */
  save: (changes: Partial<Values>) => Promise<unknown>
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
    const merge = isEqual(own.over, record[field]) ? undefined : merges[field]
    shown[field] = merge ? merge(own.over, own.value, record[field]) : own.value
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
  const isBusy = useRef(false)

  const values = record && showValues(record, entered, merges)
  const unsaved = Object.fromEntries(
    fieldsOf(entered)
      .filter(field => !entered[field]?.savedOver)
      .map(field => [field, entered[field]]),
  ) as EnteredFields<Values>
  const changes: Partial<Values> = record
    ? findChanges(record, showValues(record, unsaved, merges))
    : {}

  const saveChanges = async () => {
    if (!liveRecord) throw new FirebaseFunctionsError({code: 'not-found', message: 'deleted'})
    await save(changes)
    if (!record) return
    setEntered(current => {
      const next = {...current}
      for (const field of fieldsOf<Partial<Values>>(changes)) {
        const own = current[field]
        // What was typed during the save is a change of its own.
        if (own && isEqual(own.value, entered[field]?.value)) {
          const value = changes[field] as Values[typeof field]
          next[field] = {over: record[field], savedOver: {value: record[field]}, value}
        }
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
    return isSaved
  }

  return {
    changes,
    /** Leaves the form as the record has it. */
    forgetChanges: () => setEntered({}),
    hasChanges: Object.keys(changes).length > 0,
    isSaving,
    setValue: <Field extends keyof Values>(field: Field, value: Values[Field]) => {
      if (!record) return
      setEntered(current => ({...current, [field]: {over: record[field], value}}))
    },
    submit,
    values,
  }
}
