import type {Journal} from './Journal.ts'

/** A map whose changes are stored by the journal. */
export class PersistentMap<Value> extends Map<string, Value> {
  private readonly journal: Journal
  private readonly listName: string

  constructor(journal: Journal, listName: string) {
    super()
    this.journal = journal
    this.listName = listName
    journal.lists.set(listName, this)
  }

  override set(id: string, value: Value) {
    const former = this.get(id)
    const undo = former === undefined ? () => super.delete(id) : () => super.set(id, former)
    this.journal.runTransaction(() => {
      this.journal.recordChange(undo, [this.listName, id])
      super.set(id, value)
    })
    return this
  }

  override delete(id: string) {
    const former = this.get(id)
    if (former === undefined) return false
    return this.journal.runTransaction(() => {
      this.journal.recordChange(() => super.set(id, former), [this.listName, id])
      return super.delete(id)
    })
  }

  override clear() {
    this.journal.runTransaction(() => {
      for (const id of this.keys()) this.delete(id)
    })
  }

  /** Changes the record in place, so that existing references see the new values. */
  change(id: string, fields: Partial<Value>) {
    const record = this.get(id)
    if (!record) return
    const former = {...record}
    const undo = () => {
      for (const field in fields) delete record[field]
      Object.assign(record, former)
    }
    this.journal.runTransaction(() => {
      this.journal.recordChange(undo, [this.listName, id])
      Object.assign(record, fields)
    })
  }
}
